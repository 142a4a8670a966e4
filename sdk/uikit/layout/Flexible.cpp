/*
 * Translates the kit's row, column and frame terms into the engine's layout, anchor and size
 * fields. The flexible lines read their settings once, in the constructor, and the setters can
 * change them later. Both alignment setters look at the layout kind to find out which axis they
 * control. Frame instead follows the screen, refitting itself at each resize.
 */
#include "sdk/uikit/layout/Flexible.h"

#include "engine/host/Device.h"
#include "engine/tree/Scene.h"
#include "sdk/uikit/measures/UIUtils.h"

namespace sdk
{

using engine::Layout;

FlexibleLine::FlexibleLine(Layout::Kind kind)
{
    // Must come first, as the alignment setters below read the kind to choose between x and y.
    node.layout.kind = kind;
    SetMainAxisAlignment(Setting("mainAxisAlignment", MainAxisAlignment::Start));
    SetCrossAxisAlignment(Setting("crossAxisAlignment", CrossAxisAlignment::Center));
    SetSpacing(Setting("spacing", 5.f));
}

// Alignment as a fraction: 0 is left or bottom, 1 is right or top. Columns start at the top.
static float ToFraction(int alignment, bool isVertical)
{
    // Start, Center and End are 0, 1 and 2, which gives 0, 0.5 and 1. On the vertical axis this is
    // turned round, so Start gives 1, the top.
    const float fraction = float(alignment) / 2;
    return isVertical ? 1 - fraction : fraction;
}

void FlexibleLine::SetMainAxisAlignment(MainAxisAlignment alignment)
{
    const bool isRow = node.layout.kind == Layout::Row;
    // Relies on the enum's order: Start, Center and End come before the spreading values.
    const bool spreads = alignment >= MainAxisAlignment::SpaceBetween;
    // The values after End are those of Layout::Gaps after Fixed, in the same order.
    node.layout.gaps =
        spreads ? Layout::Gaps(int(alignment) - int(MainAxisAlignment::End)) : Layout::Gaps::Fixed;
    if (!spreads)
        (isRow ? node.layout.align.x : node.layout.align.y) = ToFraction(int(alignment), !isRow);
}

void FlexibleLine::SetCrossAxisAlignment(CrossAxisAlignment alignment)
{
    const bool isRow = node.layout.kind == Layout::Row;
    node.layout.stretches = alignment == CrossAxisAlignment::Stretch;
    // The cross axis of a row is the vertical one, hence `isRow` here where the main axis passes
    // `!isRow`. Stretch has no fraction and leaves the old alignment in place.
    if (!node.layout.stretches)
        (isRow ? node.layout.align.y : node.layout.align.x) = ToFraction(int(alignment), isRow);
}

UIContentSizeFitter::UIContentSizeFitter()
{
    node.fitsWidth = Setting("fitsWidth", true);
    node.fitsHeight = Setting("fitsHeight", true);
    node.maxSize = {Setting("maxWidth", 0.f), Setting("maxHeight", 0.f)};
}

void ULine::AddChild(Ref<Node> child)
{
    if (child->Parent() != Ref(node))
        child->Reparent(node);
}

void ULine::RemoveChild(Ref<Node> child)
{
    // A node that has another parent is left where it is.
    if (child->Parent() == Ref(node))
        child->ReparentInPlace(engine::Scene::Root());
}

void ULine::ClearChildren()
{
    for (const Ref<Node>& child : node.Children())
        child->Destroy();
}

Frame::Frame()
{
    Fit();
    engine::ThisDevice().resized.Connect(this, &Frame::Fit);
}

void Frame::Fit()
{
    node.anchor = UIUtils::BuildSafeArea({}, true);
    // Zero margins put the edges right on the new anchor, so offsets set elsewhere are lost at
    // each resize.
    node.SetMargins({});
}

void Frame::SetBackground(const std::string& sprite)
{
    _background->sprite = sprite;
    _background->Show(!sprite.empty());
}

} // namespace sdk
