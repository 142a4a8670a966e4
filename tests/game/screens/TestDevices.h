#pragma once

#include "engine/host/Device.h"

// The devices on which the layout of screens is tested.
namespace game
{

struct TestDevice
{
    const char* name;
    engine::Vec2 pixels;
    engine::Edges safeArea; // insets from the edges of the screen
    float dpi = 440;

    void Use() const // takes effect in the next frame
    {
        engine::Device& device = engine::ThisDevice();
        device.pixels = pixels, device.safeArea = safeArea, device.dpi = dpi;
    }
};

inline constexpr TestDevice TestDevices[] = {
    {"a phone with a notch", {1179, 2556}, {.bottom = 102, .top = 177}, 460},
    {"a short phone", {720, 1280}, {}, 320},
    {"a tablet", {1536, 2048}, {.bottom = 40, .top = 40}, 264},
    {"a tablet that lies", {2048, 1536}, {.bottom = 40, .top = 40}, 264},
    {"a phone that lies", {2340, 1080}, {.left = 100, .bottom = 60}}};

} // namespace game
