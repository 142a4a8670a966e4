#pragma once

#include "engine/values/Vec2.h"

namespace engine
{

// A touch or mouse event. Positions are in world coordinates: relative to the center of the canvas.
struct Pointer
{
    int id = 0; // tells fingers apart; the mouse is 0
    Vec2 at;
    Vec2 pressedAt;
    Vec2 moved; // since the previous event
};

} // namespace engine
