#pragma once

#include "sdk/uikit/Names.h"
#include "sdk/uikit/measures/MeasuredMetrics.h"
#include <limits>

namespace sdk
{

enum class RectProperty {
    Width,
    Height,
    AnchoredPositionX,
    AnchoredPositionY,
    OffsetMinX, // between the anchor and the node's left side; and so on
    OffsetMinY,
    OffsetMaxX,
    OffsetMaxY
};

// How a value grows with the screen: see MeasuredMetrics. `MeasureHorizontal` and `MeasureVertical` are
// widths and heights.
enum class MeasureType {
    MeasureWidth,
    MeasureHeight,
    MeasureFontSize,
    MeasureAbsoluteFontSize,
    StatusBarHeight,
    NavigationBarHeight,
    AspectWidthSize, // sets both sides, to `sizeValue` in its shape
    AspectHeightSize
};

struct AdaptationRule
{
    std::string target; // a node below that of the DesignSpec
    RectProperty rectProperty = RectProperty::Width;
    MeasureType measureType = MeasureType::MeasureWidth;
    float value = 100; // as it was drawn
    float ratio = 1;   // only that part of it
    bool consistent = false;
    Vec2 sizeValue{1, 1};
    float upperLimit = std::numeric_limits<float>::max();

    float Measure(const MeasuredMetrics& metrics) const;

    void Fields(auto& field)
    {
        field("target", target), field("rectProperty", rectProperty), field("measureType", measureType);
        field("value", value), field("ratio", ratio), field("consistent", consistent);
        field("sizeValue", sizeValue), field("upperLimit", upperLimit);
    }
};

// What a part of a screen measures: the DesignSpec above it knows the screen, and this one what its part
// was drawn for.
struct NestedSpec
{
    enum class NestedSpecType {
        FixedSpec,        // designWidth x designHeight, within the limits
        AspectSpec,       // a part of the width, in a shape
        AspectHeightSpec, // designHeight, in a shape
        AspectWidthSpec   // designWidth, in a shape
    } nestedSpecType = NestedSpecType::FixedSpec;
    float designWidth = 1080, designHeight = 2340;
    float aspectRatio = 1; // width / height
    float relativeWidthScale = 1;
    float widthLowerLimit = 0, heightLowerLimit = 0;           // these hold, whatever the upper ones say
    float widthUpperLimit = std::numeric_limits<float>::max(); // and never more than the whole screen
    float heightUpperLimit = std::numeric_limits<float>::max();
    bool consistentHeight = false;

    MeasuredMetrics In(const MeasuredMetrics& parent) const;

    void Fields(auto& field)
    {
        field("nestedSpecType", nestedSpecType), field("designWidth", designWidth);
        field("designHeight", designHeight), field("aspectRatio", aspectRatio);
        field("relativeWidthScale", relativeWidthScale), field("widthLowerLimit", widthLowerLimit);
        field("heightLowerLimit", heightLowerLimit), field("widthUpperLimit", widthUpperLimit);
        field("heightUpperLimit", heightUpperLimit), field("consistentHeight", consistentHeight);
    }
};

// Lengths that depend on the screen, for what anchors and layouts can't say:
//     "DesignSpec": {"adaptationRules": [
//         {"target": "bar", "rectProperty": "Height", "measureType": "StatusBarHeight", "value": 118}]}
class DesignSpec : public Component
{
public:
    DesignSpec();

    void ApplyDesign(); // after a change of the rules; otherwise it comes by itself
    std::vector<AdaptationRule> AdaptationRules = Setting("adaptationRules", std::vector<AdaptationRule>());

    MeasuredMetrics Measured() const;

private:
    void OnResize() override { ApplyDesign(); }
    void Apply(const AdaptationRule& rule, const MeasuredMetrics& metrics) const;

    const Vec2 _designResolution = Setting("designResolution", Vec2{1080, 2340});
    const std::optional<NestedSpec> _nested = Setting("nestedSpec", std::optional<NestedSpec>());
};

} // namespace sdk
