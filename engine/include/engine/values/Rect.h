#pragma once

#include "engine/values/Vec2.h"

namespace engine
{

// An axis-aligned rectangle; `min` is the lower left corner, `max` the upper right one.
struct Rect
{
    Vec2 min, max;

    constexpr Vec2 Size() const { return max - min; }
    constexpr Vec2 Center() const { return (min + max) / 2; }
    constexpr bool Contains(Vec2 p) const
    {
        return p.x >= min.x && p.x < max.x && p.y >= min.y && p.y < max.y;
    }
};

// Insets from the four sides of a rectangle (margins, padding). Negative values point outwards.
struct Edges
{
    float left = 0, bottom = 0, right = 0, top = 0;

    friend constexpr bool operator==(Edges, Edges) = default;
};

// The point or area of its parent that a node is attached to: 0, 0 is the parent's lower left corner, 1, 1
// the upper right one. With an area, the node resizes with its parent.
struct Anchor
{
    Vec2 min{0.5f, 0.5f}, max{0.5f, 0.5f};
};

} // namespace engine
