#pragma once

#include "engine/core/Vec2.h"
#include <SDL2/SDL_rect.h>

namespace engine
{

// Where a picture lies on the screen: a rectangle, perhaps turned or mirrored, in pixels, y down.
struct Spot
{
    Vec2 corner, right, down; // its upper left, and from there along its sides

    Vec2 operator()(Vec2 parts) const { return corner + right * parts.x + down * parts.y; }
    Vec2 Size() const { return {Length(right), Length(down)}; }
    bool Upright() const; // not turned, perhaps mirrored
    SDL_FRect Box() const;
};

bool Near(Vec2 a, Vec2 b);   // no difference that could be seen
Vec2 WholePixels(Vec2 side); // not shorter than it was

} // namespace engine
