#include "engine/host/Device.h"

namespace engine
{

Device& ThisDevice()
{
    static Device device;
    return device;
}

Vec2 Device::Canvas() const
{
    if (!(pixels.x > 0 && pixels.y > 0)) // a window that is just being folded up
        return design;
    return matchesHeight ? Vec2{design.y * pixels.x / pixels.y, design.y}
                         : Vec2{design.x, design.x * pixels.y / pixels.x};
}

Vec2 Device::ToWorld(Vec2 pixel) const
{
    float unit = Canvas().x / pixels.x;
    return {(pixel.x - pixels.x / 2) * unit, (pixels.y / 2 - pixel.y) * unit};
}

Vec2 Device::ToPixel(Vec2 world) const
{
    float unit = Canvas().x / pixels.x;
    return {world.x / unit + pixels.x / 2, pixels.y / 2 - world.y / unit};
}

} // namespace engine
