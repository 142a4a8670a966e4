#pragma once

#include "engine/tree/Service.h"
#include "engine/values/Rect.h"
#include <functional>
#include <optional>

// Scaling of lengths from a design resolution to the actual screen.
namespace sdk
{

using engine::Rect;
using engine::Vec2;

// What the player has set for all apps of the phone. The host can fill it in at the start.
struct SystemAdaptation
{
    static SystemAdaptation& Instance() { return engine::The<SystemAdaptation>(); }

    float TextScaleFactor = 1;
};

// The size of a screen, or of a part of it, and the design resolution for it. Heights scale with the height,
// or with the width if `consistent` is true.
struct MeasuredMetrics
{
    Vec2 DesignResolution{1080, 2340}, Size = DesignResolution;

    float WScale() const { return Size.x / DesignResolution.x; }
    float HScale() const { return Size.y / DesignResolution.y; }

    float MeasureWidth(float width) const { return width * WScale(); }
    float MeasureHeight(float height, bool consistent = false) const;
    Vec2 MeasureSize(Vec2 size) const { return {size.x * WScale(), size.y * HScale()}; }
    Vec2 MeasureAspectWidthSize(Vec2 size) const; // keeps the aspect ratio, scales with the width
    Vec2 MeasureAspectHeightSize(Vec2 size, bool consistent = false) const; // scales with the height
    float MeasureFontSize(float size) const { return size * (WScale() + HScale()) / 2; }
    // Ignores the system's font scale. `consistent` scales with the height, otherwise the mean is used.
    float MeasureAbsoluteFontSize(float size, bool consistent = false) const;

    // Height of the notch or system bar in canvas units. Without one: `ifAbsent`, scaled from design units.
    float StatusBarHeight(float ifAbsent) const;
    float NavigationBarHeight(float ifAbsent) const;
};

MeasuredMetrics MeasureScreen(); // the whole canvas, with the design resolution for phones or for tablets

// A length that is evaluated for a screen later: `gap = DesignWidth(24) + SafeAreaTop()`, `gap(metrics)`.
class DesignField
{
public:
    using Rule = std::function<float(const MeasuredMetrics&)>;

    DesignField(float length) : _rule([length](const MeasuredMetrics&) { return length; }) {} // constant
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
DesignField WidthScale(float part); // fraction of the measured width
DesignField HeightScale(float part);
DesignField SafeAreaTop();
DesignField SafeAreaBottom();

struct DesignSize // a size or a position
{
    DesignField Width, Height;

    Vec2 operator()(const MeasuredMetrics& metrics) const { return {Width(metrics), Height(metrics)}; }
};

// Relative to the upper left corner, y points down.
struct DesignRect
{
    DesignField Left, Top, Right, Bottom;

    static DesignRect FromLTWH(DesignField left, DesignField top, DesignField width, DesignField height);
    static DesignRect FromCenter(DesignField x, DesignField y, DesignField width, DesignField height);

    Rect operator()(const MeasuredMetrics& metrics) const;
};

// Metrics of an area with the aspect ratio of the design, as wide (FitWidth) or as high (FitHeight) as the
// screen times `scale`. Fill: the whole screen.
enum class DesignFit { FitWidth, FitHeight, Fill };
MeasuredMetrics AdaptiveMeasure(Vec2 designResolution, Vec2 screen, DesignFit fit, float scale = 1,
                                std::optional<float> widthLimit = {});

} // namespace sdk
