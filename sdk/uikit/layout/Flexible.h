#pragma once

#include "sdk/uikit/UsingEngine.h"

// Row and column layouts for templates that use the UI kit's terms. They set the engine's Layout.
namespace sdk
{

enum class MainAxisAlignment { Start, Center, End, SpaceBetween, SpaceAround, SpaceEvenly };
enum class CrossAxisAlignment { Start, Center, End, Stretch };

// Lays out its children in a row or a column. Children with a weight (FlexChild) share the remaining space.
// Hidden children take no space, transparent ones do.
class FlexibleLine : public Component
{
public:
    void SetMainAxisAlignment(MainAxisAlignment alignment);
    void SetCrossAxisAlignment(CrossAxisAlignment alignment);
    void SetSpacing(float spacing) { node.layout.spacing = spacing; }

protected:
    explicit FlexibleLine(engine::Layout::Kind kind);
};

class FlexibleRow : public FlexibleLine
{
public:
    FlexibleRow() : FlexibleLine(engine::Layout::Row) {}
};

class FlexibleColumn : public FlexibleLine
{
public:
    FlexibleColumn() : FlexibleLine(engine::Layout::Column) {}
};

class FlexChild : public Component
{
public:
    FlexChild() { SetWeight(Setting("weight", 0.f)); }

    float Weight() const { return node.grow; }
    void SetWeight(float weight) { node.grow = weight; }
};

// A gap in a row or a column.
class UISpacer : public Component
{
public:
    UISpacer() { node.size = {Setting("preferredWidth", 100.f), Setting("preferredHeight", 0.f)}; }
};

// Resizes its node to its text or its children, up to a maximum size; 0: no maximum. With "fitsWidth": false,
// it keeps the width and wraps the text; with "fitsHeight": false, it keeps the height.
class UIContentSizeFitter : public Component
{
public:
    UIContentSizeFitter();

    Signal<Vec2> OnSizeChanged;

private:
    void OnResize() override { OnSizeChanged(node.Area().Size()); }
};

// A row or a column whose children are added by code. For alignment, spacing and stretching see node.layout.
class ULine : public Component
{
public:
    void AddChild(Ref<Node> child);    // does nothing if it is a child already
    void RemoveChild(Ref<Node> child); // moves it to the scene's root, at the same place on the screen
    void ClearChildren();

protected:
    explicit ULine(engine::Layout::Kind kind) { node.layout.kind = kind; }
};

class URow : public ULine
{
public:
    URow() : ULine(engine::Layout::Row) {}
};

class UColumn : public ULine
{
public:
    UColumn() : ULine(engine::Layout::Column) {}
};

// Fills the safe area of the screen and the space below it. Its child "background" shows an optional picture.
class Frame : public Component
{
public:
    Frame();

    void SetBackground(const std::string& sprite); // empty: none

private:
    void Fit();

    const Ref<Node> _background = Child("background");
};

} // namespace sdk
