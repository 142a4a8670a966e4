/*
 * Compares the screen with the design size at creation and after each resize, and stores the
 * result in the shared Device.
 */
#include "framework/adaptation/ReferenceResolution.h"

#include "engine/host/Device.h"

namespace game
{

ReferenceResolution::ReferenceResolution()
{
    ThisDevice().resized.Connect(this, &ReferenceResolution::Fit);
    Fit();
}

void ReferenceResolution::Fit()
{
    Device& device = ThisDevice();
    float width = device.pixels.x / _designWidth, height = device.pixels.y / _designHeight;
    // With a 1080x1920 design, 1536x2048 pixels give 1.42 and 1.07, so the height is matched.
    // 1080x2340 gives 1 and 1.22: the difference is 0, so the width is.
    device.matchesHeight = width - std::min(width, height) >= 0.23f;
}

} // namespace game
