#pragma once

#include "engine/core/Color.h"
#include "engine/core/Rect.h"

namespace sdk
{

// Design resolutions of the UI kit's pages.
struct UIDefine
{
    static constexpr engine::Vec2 PhoneDesign{1080, 2340}, PadDesign{1560, 2048};
    static constexpr float BOTTOM_BANNER_HEIGHT = 174;
    static constexpr float DEVICES_ASPECT_RATIO = 0.6f; // width / height; from here on it is a tablet
};

// Screen information for widgets. The canvas size is engine::ThisDevice().Canvas().
namespace UIUtils
{

enum class DeviceType { Phone, Pad };
DeviceType GetDeviceType(); // by aspect ratio; a phone in landscape counts as a tablet
engine::Vec2 GetDesignResolution();

// The safe area of the screen, without notch and system bars, reduced by `padding` in pixels. With
// `openBottom` it reaches the bottom edge.
engine::Anchor BuildSafeArea(engine::Edges padding = {}, bool openBottom = false);

// Parses "#RRGGBB" or "RRGGBB". For anything else it logs an error and returns white.
engine::Color HexToColor(const std::string& hexColor);

} // namespace UIUtils

} // namespace sdk
