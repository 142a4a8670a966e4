#pragma once

#include "engine/values/Vec2.h"
#include <SDL2/SDL_rect.h>

namespace engine
{

// A rectangle on the screen, which may be rotated or mirrored. In pixels, y down.
struct Quad
{
    Vec2 corner, right, down; // the upper left corner, and the vectors along the top and the left side

    Vec2 operator()(Vec2 parts) const { return corner + right * parts.x + down * parts.y; }
    Vec2 Size() const { return {Length(right), Length(down)}; }
    bool Upright() const;  // not rotated; may be mirrored
    SDL_FRect Box() const; // the bounding box
};

bool Near(Vec2 a, Vec2 b);   // equal within a twentieth of a pixel
Vec2 WholePixels(Vec2 side); // rounds lengths up

} // namespace engine
