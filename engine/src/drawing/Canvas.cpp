/*
 * Computes the pixel boxes of rasters and draw commands, and whether a command shows all that was
 * rasterized.
 */
#include "drawing/Canvas.h"

#include <algorithm>
#include <cmath>

namespace engine
{

SDL_Rect Raster::Whole() const
{
    SDL_FRect box = Quad{{}, right, down}.Box();
    Vec2 size = WholePixels({box.w, box.h});
    // At least one pixel each way, so that even a very thin drawing has a box that isn't empty.
    return {0, 0, std::max(1, int(size.x)), std::max(1, int(size.y))};
}

bool DrawCommand::IsWhole() const
{
    const SDL_Rect& part = raster->part;
    // Both rectangles are in pixels of the raster's bounding box, so they compare directly.
    return source.x <= part.x && source.y <= part.y && source.x + source.w >= part.x + part.w &&
           source.y + source.h >= part.y + part.h;
}

SDL_Rect DrawCommand::Box() const
{
    auto [left, right] = std::ranges::minmax(corners, {}, &Vec2::x);
    auto [top, bottom] = std::ranges::minmax(corners, {}, &Vec2::y);
    constexpr int Soft = 1; // pixels; antialiased edges reach beyond the corners
    int x = int(std::floor(left.x)) - Soft, y = int(std::floor(top.y)) - Soft;
    // Rounds outwards before adding the soft edge: corners from 10.2 to 20.5 give x 9 and a width
    // of 13, which ends at 22.
    SDL_Rect box{x, y, int(std::ceil(right.x)) + Soft - x, int(std::ceil(bottom.y)) + Soft - y}, seen{};
    SDL_IntersectRect(&box, &clip, &seen);
    return seen;
}

} // namespace engine
