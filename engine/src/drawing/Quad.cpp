/*
 * Measures quads for any rotation or mirroring, and compares and rounds their sides with small
 * tolerances.
 */
#include "drawing/Quad.h"

#include <algorithm>
#include <cmath>

namespace engine
{

bool Quad::Upright() const
{
    return Near({right.y, down.x}, {});
}

SDL_FRect Quad::Box() const
{
    Vec2 far = corner + right + down;
    float left = std::min({corner.x, far.x, corner.x + right.x, corner.x + down.x});
    float top = std::min({corner.y, far.y, corner.y + right.y, corner.y + down.y});
    return {left, top, std::abs(right.x) + std::abs(down.x), std::abs(right.y) + std::abs(down.y)};
}

bool Near(Vec2 a, Vec2 b)
{
    return std::abs(a.x - b.x) < 0.05f && std::abs(a.y - b.y) < 0.05f;
}

Vec2 WholePixels(Vec2 side)
{
    auto whole = [](float length) {
        float rest = 0.02f; // tolerance for rounding errors
        // A length of 100.01 stays 100, while 100.5 becomes 101. The sign is kept for mirrored
        // sides, so -3.4 becomes -4.
        return std::copysign(std::ceil(std::abs(length) - rest), length);
    };
    return {whole(side.x), whole(side.y)};
}

} // namespace engine
