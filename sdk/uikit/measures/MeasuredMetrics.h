#pragma once

#include "engine/core/Rect.h"
#include <functional>
#include <optional>

// Lengths as they were drawn on one screen, and what they are on another.
namespace sdk
{

using engine::Rect;
using engine::Vec2;

// A screen, or a part of one, beside the size for which it was designed. Where a length may be
// `consistent`, it keeps its proportion to the widths; otherwise it follows the height.
struct MeasuredMetrics
{
    Vec2 DesignResolution{1080, 2340}, Size = DesignResolution;
    static inline float GlobalTextScaleFactor = 1; // how much larger the player wants to read; the host knows
    float TextScaleFactor = GlobalTextScaleFactor;

    float WScale() const { return Size.x / DesignResolution.x; }
    float HScale() const { return Size.y / DesignResolution.y; }

    float MeasureWidth(float width) const { return width * WScale(); }
    float MeasureHeight(float height, bool consistent = false) const;
    Vec2 MeasureSize(Vec2 size) const { return {size.x * WScale(), size.y * HScale()}; }
    Vec2 MeasureAspectWidthSize(Vec2 size) const; // keeps its shape, and follows the width
    Vec2 MeasureAspectHeightSize(Vec2 size, bool consistent = false) const; // or the height
    float MeasureFontSize(float size) const { return size * (WScale() + HScale()) / 2; }
    float MeasureAbsoluteFontSize(float size, bool consistent = false) const; // whatever the player wants

    // What notch and bars cover, in canvas units. Where there is nothing, as a height.
    float StatusBarHeight(float ifAbsent) const;
    float NavigationBarHeight(float ifAbsent) const;
};

MeasuredMetrics MeasureScreen(); // the whole canvas, beside the design for phones or for tablets

// A length that is known once its screen is: `DesignWidth(24) + SafeAreaTop()`, and later `gap(metrics)`.
class DesignField
{
public:
    using Rule = std::function<float(const MeasuredMetrics&)>;

    DesignField(float length)
        : _rule([length](const MeasuredMetrics&) { return length; }) {} // anywhere the same
    DesignField(Rule rule) : _rule(std::move(rule)) {}

    float operator()(const MeasuredMetrics& metrics) const { return _rule(metrics); }

private:
    Rule _rule;
};

DesignField operator+(DesignField a, DesignField b);
DesignField operator-(DesignField a, DesignField b);
DesignField operator*(DesignField a, DesignField b);
DesignField operator/(DesignField a, DesignField b);

DesignField DesignWidth(float width);
DesignField DesignHeight(float height);
DesignField DesignFontSize(float size);
DesignField WidthScale(float part); // of the measured width
DesignField HeightScale(float part);
DesignField SafeAreaTop();
DesignField SafeAreaBottom();

struct DesignSize // or a place, `DesignOffset`
{
    DesignField Width, Height;

    Vec2 operator()(const MeasuredMetrics& metrics) const { return {Width(metrics), Height(metrics)}; }
};

// Seen from the upper left corner, y downwards.
struct DesignRect
{
    DesignField Left, Top, Right, Bottom;

    static DesignRect FromLTWH(DesignField left, DesignField top, DesignField width, DesignField height);
    static DesignRect FromCenter(DesignField x, DesignField y, DesignField width, DesignField height);

    Rect operator()(const MeasuredMetrics& metrics) const;
};

// The largest area in the shape of the design that fits a part of the screen. Fill: the screen as it is.
enum class DesignFit { FitWidth, FitHeight, Fill };
MeasuredMetrics AdaptiveMeasure(Vec2 designResolution, Vec2 screen, DesignFit fit, float scale = 1,
                                std::optional<float> widthLimit = {});

} // namespace sdk
