/*
 * Sizes and places child nodes by a list of rules, measured against a design resolution.
 * Measured() finds the design and real size that apply to this node: those of the canvas, or for a
 * nested spec those derived from its parent spec, recursively. ApplyDesign then runs the rules
 * with these metrics, and Apply turns each into a width, height, position or margin of its target.
 */
#include "sdk/uikit/measures/DesignSpec.h"

#include "engine/host/Device.h"
#include "sdk/core/log/Log.h"
#include <algorithm>

namespace sdk
{

using engine::Edges;
using enum MeasureType;

float AdaptationRule::Measure(const MeasuredMetrics& metrics) const
{
    switch (measureType)
    {
    case MeasureWidth:
        return metrics.MeasureWidth(value);
    case MeasureHeight:
        return metrics.MeasureHeight(value, consistent);
    case MeasureFontSize:
        return metrics.MeasureFontSize(value);
    case MeasureAbsoluteFontSize:
        return metrics.MeasureAbsoluteFontSize(value, consistent);
    case StatusBarHeight:
        return metrics.StatusBarHeight(value);
    case NavigationBarHeight:
        return metrics.NavigationBarHeight(value);
    default:
        // Reached by the two aspect size types, which yield a width and a height. Apply handles
        // them before it calls Measure.
        throw std::out_of_range("a size is no length");
    }
}

static float ClampLength(float length, float lowerLimit, float upperLimit, float available)
{
    // The lower limit wins over the available space: a length of 200 with a lower limit of 300
    // gives 300, even if just 250 are available.
    return length < lowerLimit ? lowerLimit : std::min({length, upperLimit, available});
}

MeasuredMetrics NestedSpec::MeasureIn(const MeasuredMetrics& parent) const
{
    switch (nestedSpecType)
    {
    case NestedSpecType::AspectSpec: {
        // For a parent design width of 1080, a real width of 1200, a scale of 0.5 and an aspect
        // ratio of 1.5, the design is 540x360 and the size 600x400. The limits apply to the width,
        // and the height follows from it.
        const float design = parent.DesignResolution.x * relativeWidthScale;
        const float width =
            ClampLength(parent.Size.x * relativeWidthScale, widthLowerLimit, widthUpperLimit, parent.Size.x);
        return {{design, design / aspectRatio}, {width, width / aspectRatio}};
    }
    case NestedSpecType::AspectHeightSpec: {
        // The height leads and the ratio is width to height: 400 with a ratio of 1.5 gives a
        // design of 600x400.
        const float height = designHeight.value_or(400);
        const Vec2 design{height * aspectRatio, height};
        return {design, parent.MeasureAspectHeightSize(design)};
    }
    case NestedSpecType::AspectWidthSpec: {
        const float width = designWidth.value_or(300);
        const Vec2 design{width, width / aspectRatio};
        return {design, parent.MeasureAspectHeightSize(design)}; // scales with the height, too
    }
    default: {
        // Here each side is measured and clamped by itself, so the result can have other
        // proportions than the design.
        const Vec2 design{designWidth.value_or(1080), designHeight.value_or(2340)};
        return {design,
                {ClampLength(parent.MeasureWidth(design.x), widthLowerLimit, widthUpperLimit, parent.Size.x),
                 ClampLength(parent.MeasureHeight(design.y, consistentHeight), heightLowerLimit,
                             heightUpperLimit, parent.Size.y)}};
    }
    }
}

DesignSpec::DesignSpec()
{
    engine::ThisDevice().resized.Connect(this, &DesignSpec::ApplyDesign); // OnResize misses safe area changes
    if (!Nested) // otherwise the parent isn't there yet
        ApplyDesign();
}

MeasuredMetrics DesignSpec::Measured() const
{
    Ref<DesignSpec> parent = ParentDesignSpec;
    // The search starts at the parent node, as this node would otherwise find its own spec. An
    // explicit ParentDesignSpec takes precedence.
    if (!parent && node.Parent())
        parent = node.Parent()->GetInAncestors<DesignSpec>();
    if (Nested && parent)
        return Nested->MeasureIn(parent->Measured());
    return {DesignResolution, engine::ThisDevice().CanvasSize()};
}

void DesignSpec::ApplyDesign()
{
    const MeasuredMetrics metrics = Measured();
    // Rules run in list order, so if two set the same property of a target, the later one wins.
    for (const AdaptationRule& rule : AdaptationRules)
        Apply(rule, metrics);
}

void DesignSpec::Apply(const AdaptationRule& rule, const MeasuredMetrics& metrics) const
{
    Ref<Node> target = node.FindChild(rule.target);
    // A missing target costs just its own rule; the others still run.
    if (!target)
        return Log::W(node.name + " has no '" + rule.target + "' to measure");
    auto setSize = [&](Vec2 size) { target->SetWidth(size.x), target->SetHeight(size.y); };
    // Both size types set width and height at once, and ignore the rule's ratio, upper limit and
    // rectProperty.
    if (rule.measureType == AspectWidthSize)
        return setSize(metrics.MeasureAspectWidthSize(rule.sizeValue));
    if (rule.measureType == AspectHeightSize)
        return setSize(metrics.MeasureAspectHeightSize(rule.sizeValue));

    // The ratio is applied before the limit: 300 with a ratio of 0.5 and a limit of 120 gives 150
    // and then 120.
    const float length = std::min(rule.upperLimit, rule.Measure(metrics) * rule.ratio);
    auto setMargin = [&](float Edges::* side, float margin) {
        // Reads the current margins first, so that the other three sides, perhaps set by earlier
        // rules, are kept.
        Edges margins = target->Margins();
        margins.*side = margin;
        target->SetMargins(margins);
    };
    switch (rule.rectProperty)
    {
    case RectProperty::Width:
        return target->SetWidth(length);
    case RectProperty::Height:
        return target->SetHeight(length);
    case RectProperty::AnchoredPositionX:
        target->position.x = length;
        return;
    case RectProperty::AnchoredPositionY:
        target->position.y = length;
        return;
    case RectProperty::OffsetMinX:
        return setMargin(&Edges::left, length);
    case RectProperty::OffsetMinY:
        return setMargin(&Edges::bottom, length);
    case RectProperty::OffsetMaxX: // offsets are positive to the outside, margins to the inside
        return setMargin(&Edges::right, -length);
    case RectProperty::OffsetMaxY:
        return setMargin(&Edges::top, -length);
    }
}

} // namespace sdk
