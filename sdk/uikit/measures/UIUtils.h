#pragma once

#include "engine/core/Color.h"
#include "engine/core/Rect.h"

namespace sdk
{

// The two screens that the kit's pages are drawn for.
struct UIDefine
{
    static constexpr engine::Vec2 PhoneDesign{1080, 2340}, PadDesign{1560, 2048};
    static constexpr float BOTTOM_BANNER_HEIGHT = 174;
    static constexpr float DEVICES_ASPECT_RATIO = 0.6f; // from this width / height on it is a tablet
};

// What a widget asks of its screen. Its size in units, `GetFixedResolution`, is
// engine::ThisDevice().Canvas(), as are the answers of `KivoUIRootAnchor`; a button that gives way,
// `ButtonScaleEffect`, is what AddButtonListener makes.
namespace UIUtils
{

enum class DeviceType { Phone, Pad };
DeviceType GetDeviceType(); // by its shape; a phone that lies counts as a tablet
engine::Vec2 GetDesignResolution();

// The part of the screen that notch and bars leave free, and that padding in pixels. With `openBottom` it
// reaches the lower edge.
engine::Anchor BuildSafeArea(engine::Edges padding = {}, bool openBottom = false);

engine::Color
HexToColor(const std::string& hexColor); // "#RRGGBB" or "RRGGBB"; anything else is white, and logged

} // namespace UIUtils

} // namespace sdk
