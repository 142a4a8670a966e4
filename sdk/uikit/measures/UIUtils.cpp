/*
 * Converts the device's safe area into anchors, as fractions of the screen, and hex strings into
 * colors.
 */
#include "sdk/uikit/measures/UIUtils.h"

#include "engine/host/Device.h"
#include "sdk/core/log/Log.h"

namespace sdk
{

engine::Anchor UIUtils::BuildSafeArea(engine::Edges padding, bool openBottom)
{
    const engine::Vec2 pixels = engine::ThisDevice().pixels;
    const engine::Edges& insets = engine::ThisDevice().safeArea;
    const float bottom = openBottom ? 0 : (insets.bottom + padding.bottom) / pixels.y;
    // The upper corner is measured back from 1: an inset of 100 and a padding of 20 on 2400 pixels
    // give 0.95.
    return {{(insets.left + padding.left) / pixels.x, bottom},
            {1 - (insets.right + padding.right) / pixels.x, 1 - (insets.top + padding.top) / pixels.y}};
}

engine::Color UIUtils::HexToColor(const std::string& hexColor)
{
    const std::string digits = hexColor.starts_with('#') ? hexColor.substr(1) : hexColor;
    // The length is checked without the '#', so exactly six digits pass.
    if (auto color = engine::ParseColor('#' + digits); color && digits.size() == 6)
        return *color;
    Log::E("Invalid hex color format. Expected format: #RRGGBB or RRGGBB");
    return {};
}

} // namespace sdk
