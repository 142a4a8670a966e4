#pragma once

#include "sdk/uikit/UsingEngine.h"
#include "sdk/uikit/measures/MeasuredMetrics.h"
#include <limits>

namespace sdk
{

enum class RectProperty {
    Width,
    Height,
    AnchoredPositionX,
    AnchoredPositionY,
    OffsetMinX, // from the anchor's left side to the node's; the others likewise
    OffsetMinY,
    OffsetMaxX,
    OffsetMaxY
};

// How a value scales with the screen: see MeasuredMetrics.
enum class MeasureType {
    MeasureWidth,
    MeasureHeight,
    MeasureFontSize,
    MeasureAbsoluteFontSize,
    StatusBarHeight,
    NavigationBarHeight,
    AspectWidthSize, // sets width and height: `sizeValue`, scaled with its aspect ratio
    AspectHeightSize
};

struct AdaptationRule
{
    std::string target; // path of a node below the DesignSpec's node
    RectProperty rectProperty = RectProperty::Width;
    MeasureType measureType = MeasureType::MeasureWidth;
    float value = 100; // in design units
    float ratio = 1;   // factor for the scaled value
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

// Design resolution and actual size of a part of the screen, relative to another DesignSpec.
struct NestedSpec
{
    enum class NestedSpecType {
        FixedSpec,        // designWidth x designHeight, within the limits
        AspectSpec,       // relativeWidthScale of the parent's width, with aspectRatio
        AspectHeightSpec, // designHeight, with aspectRatio
        AspectWidthSpec   // designWidth, with aspectRatio
    } nestedSpecType = NestedSpecType::FixedSpec;
    std::optional<float> designWidth, designHeight; // default: 1080 x 2340 for FixedSpec, otherwise 300, 400
    float aspectRatio = 1;                          // width / height
    float relativeWidthScale = 1;
    float widthLowerLimit = 0, heightLowerLimit = 0;           // what is smaller becomes this
    float widthUpperLimit = std::numeric_limits<float>::max(); // the parent's size is a limit, too
    float heightUpperLimit = std::numeric_limits<float>::max();
    bool consistentHeight = false;

    MeasuredMetrics MeasureIn(const MeasuredMetrics& parent) const;

    void Fields(auto& field)
    {
        field("nestedSpecType", nestedSpecType), field("designWidth", designWidth);
        field("designHeight", designHeight), field("aspectRatio", aspectRatio);
        field("relativeWidthScale", relativeWidthScale), field("widthLowerLimit", widthLowerLimit);
        field("heightLowerLimit", heightLowerLimit), field("widthUpperLimit", widthUpperLimit);
        field("heightUpperLimit", heightUpperLimit), field("consistentHeight", consistentHeight);
    }
};

// Sizes and positions that depend on the screen, where anchors and layouts aren't enough:
//     "DesignSpec": {"adaptationRules": [
//         {"target": "bar", "rectProperty": "Height", "measureType": "StatusBarHeight", "value": 118}]}
class DesignSpec : public Component
{
public:
    DesignSpec();

    void ApplyDesign(); // call it after a change of the members below; otherwise automatic

    std::vector<AdaptationRule> AdaptationRules = Setting("adaptationRules", std::vector<AdaptationRule>());
    Vec2 DesignResolution = Setting("designResolution", Vec2{1080, 2340}); // not used if `Nested` is set
    std::optional<NestedSpec> Nested = Setting("nestedSpec", std::optional<NestedSpec>());
    Ref<DesignSpec> ParentDesignSpec; // for `Nested`; null: the nearest one above

    MeasuredMetrics Measured() const;

private:
    void OnResize() override { ApplyDesign(); }
    void Apply(const AdaptationRule& rule, const MeasuredMetrics& metrics) const;
};

} // namespace sdk
