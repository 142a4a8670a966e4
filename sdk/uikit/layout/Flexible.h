#pragma once

#include "sdk/uikit/Names.h"

// The engine's layouts, for templates that are written in the kit's words.
namespace sdk
{

enum class MainAxisAlignment { Start, Center, End, SpaceBetween, SpaceAround, SpaceEvenly };
enum class CrossAxisAlignment { Start, Center, End, Stretch };

// Children side by side; those with a weight share what is left over. A hidden child takes no room, a
// transparent one does.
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

    float Weight() const { return node.share; }
    void SetWeight(float weight) { node.share = weight; }
};

// A gap in a row or a column.
class UISpacer : public Component
{
public:
    UISpacer() { node.size = {Setting("preferredWidth", 100.f), Setting("preferredHeight", 0.f)}; }
};

// As large as its text or its children, up to a greatest size; 0 is none.
class UIContentSizeFitter : public Component
{
public:
    UIContentSizeFitter();

    Signal<Vec2> OnSizeChanged;

private:
    void OnResize() override { OnSizeChanged(node.Area().Size()); }
};

// A row or a column to which code adds. `Alignment`, `Spacing` and `ControlChildSize` are members of
// node.layout: `align`, `spacing` and `stretches`.
class ULine : public Component
{
public:
    void AddChild(Ref<Node> child);    // keeps its place where it is one already
    void RemoveChild(Ref<Node> child); // which stays where it is to be seen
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

// Fills its parent below the notch, and shows a picture there, which its child "background" does.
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
