/*
 * Turns lengths from a design resolution into canvas units of the actual screen. MeasureScreen and
 * AdaptiveMeasure supply the metrics, whose width and height scales the other methods apply. A
 * DesignField holds a rule instead of a number: the operators nest rules, and nothing is computed
 * until a field is called with metrics, so one field can serve several screens. Safe area insets
 * come from the device in pixels and pass through Units before they are mixed with other lengths.
 */
#include "sdk/uikit/measures/MeasuredMetrics.h"

#include "engine/host/Device.h"
#include "framework/adaptation/AdaptUtil.h"
#include <algorithm>

namespace sdk
{

static float Units(float pixels)
{
    return pixels * engine::ThisDevice().UnitsPerPixel();
}

float MeasuredMetrics::MeasureHeight(float height, bool consistent) const
{
    // On a canvas of 1080 x 1920 with the default design, 100 stays 100 if consistent, and
    // otherwise becomes about 82 (1920 / 2340).
    return height * (consistent ? WScale() : HScale());
}

Vec2 MeasuredMetrics::MeasureAspectWidthSize(Vec2 size) const
{
    return size * WScale();
}

Vec2 MeasuredMetrics::MeasureAspectHeightSize(Vec2 size, bool consistent) const
{
    // Both sides get the factor of the height, so size.y must not be 0. With a height scale of
    // 1.5, {200, 100} becomes {300, 150}.
    return size * (MeasureHeight(size.y, consistent) / size.y);
}

float MeasuredMetrics::MeasureAbsoluteFontSize(float size, bool consistent) const
{
    const float measured = consistent ? size * HScale() : MeasureFontSize(size);
    // Dividing cancels the enlargement that the system's factor brings: 40 becomes 32 at a factor
    // of 1.25, and 32 * 1.25 is 40 again.
    return measured / SystemAdaptation::Instance().TextScaleFactor;
}

float MeasuredMetrics::StatusBarHeight(float ifAbsent) const
{
    const float top = engine::ThisDevice().safeArea.top;
    // A real inset is only converted from pixels, as it doesn't depend on the design; just the
    // substitute is scaled.
    return top > 0 ? Units(top) : MeasureHeight(ifAbsent);
}

float MeasuredMetrics::NavigationBarHeight(float ifAbsent) const
{
    const float bottom = engine::ThisDevice().safeArea.bottom;
    return bottom > 0 ? Units(bottom) : MeasureHeight(ifAbsent);
}

MeasuredMetrics MeasureScreen()
{
    const Vec2 design = game::AdaptUtil::IsTablet() ? Vec2{1536, 2048} : Vec2{1080, 2340};
    return {design, engine::ThisDevice().CanvasSize()};
}

// ---------------------------------------------------------------- fields

template <class Combine> static DesignField Both(DesignField a, DesignField b, Combine combine)
{
    // Captures copies of both fields, because the parameters are gone by the time the rule runs.
    return DesignField::Rule([=](const MeasuredMetrics& metrics) { return combine(a(metrics), b(metrics)); });
}

DesignField operator+(DesignField a, DesignField b)
{
    return Both(a, b, std::plus());
}
DesignField operator-(DesignField a, DesignField b)
{
    return Both(a, b, std::minus());
}
DesignField operator*(DesignField a, DesignField b)
{
    return Both(a, b, std::multiplies());
}
DesignField operator/(DesignField a, DesignField b)
{
    return Both(a, b, std::divides());
}

DesignField DesignWidth(float width)
{
    return DesignField::Rule([=](const MeasuredMetrics& metrics) { return metrics.MeasureWidth(width); });
}
DesignField DesignHeight(float height)
{
    return DesignField::Rule([=](const MeasuredMetrics& metrics) { return metrics.MeasureHeight(height); });
}
DesignField DesignFontSize(float size)
{
    return DesignField::Rule([=](const MeasuredMetrics& metrics) { return metrics.MeasureFontSize(size); });
}
DesignField WidthScale(float part)
{
    return DesignField::Rule([=](const MeasuredMetrics& metrics) { return metrics.Size.x * part; });
}
DesignField HeightScale(float part)
{
    return DesignField::Rule([=](const MeasuredMetrics& metrics) { return metrics.Size.y * part; });
}
DesignField SafeAreaTop()
{
    return DesignField::Rule([](const MeasuredMetrics&) { return Units(engine::ThisDevice().safeArea.top); });
}
DesignField SafeAreaBottom()
{
    return DesignField::Rule(
        [](const MeasuredMetrics&) { return Units(engine::ThisDevice().safeArea.bottom); });
}

DesignRect DesignRect::FromLTWH(DesignField left, DesignField top, DesignField width, DesignField height)
{
    return {left, top, left + width, top + height};
}

DesignRect DesignRect::FromCenter(DesignField x, DesignField y, DesignField width, DesignField height)
{
    // The 2 becomes a constant field. A center of 100 and a width of 40 give 80 for the left side
    // and 120 for the right.
    return FromLTWH(x - width / 2, y - height / 2, width, height);
}

Rect DesignRect::operator()(const MeasuredMetrics& metrics) const
{
    return {{Left(metrics), Top(metrics)}, {Right(metrics), Bottom(metrics)}};
}

MeasuredMetrics AdaptiveMeasure(Vec2 designResolution, Vec2 screen, DesignFit fit, float scale,
                                std::optional<float> widthLimit)
{
    // Fill keeps this size, so its two scales can differ; the other fits replace it with a
    // multiple of the design, which makes them equal.
    MeasuredMetrics measured{designResolution, screen};
    // The limit caps the width, and the height follows: a design of 1080 x 2340 on a screen 2000
    // wide with a limit of 1620 gives 1620 x 3510. Without a limit the screen's width is the cap,
    // so a scale above 1 changes nothing here.
    if (fit == DesignFit::FitWidth)
        measured.Size = designResolution *
                        (std::min(screen.x * scale, widthLimit.value_or(screen.x)) / designResolution.x);
    if (fit == DesignFit::FitHeight)
        measured.Size = designResolution * (screen.y * scale / designResolution.y);
    return measured;
}

} // namespace sdk
