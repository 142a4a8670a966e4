#pragma once

#include "engine/core/Vec2.h"

namespace engine
{

// Turns, scales and moves.
struct Transform
{
    Vec2 x{1, 0}, y{0, 1}, at; // where the axes and the origin go

    Vec2 operator()(Vec2 point) const { return x * point.x + y * point.y + at; }
    Transform operator*(const Transform& inner) const
    {
        return {(*this)(inner.x) - at, (*this)(inner.y) - at, (*this)(inner.at)};
    }

    float Size() const { return x.x * y.y - x.y * y.x; } // of a unit square; negative when mirrored
    Vec2 Inverse(Vec2 point) const;                      // the origin when it has no size
};

} // namespace engine
