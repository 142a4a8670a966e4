#pragma once

#include "engine/values/Vec2.h"

namespace engine
{

// An affine transform: rotation, scale and translation.
struct Transform
{
    Vec2 x{1, 0}, y{0, 1}, at; // columns of the matrix: x axis, y axis, translation

    Vec2 operator()(Vec2 point) const { return x * point.x + y * point.y + at; }
    Transform operator*(const Transform& inner) const
    {
        auto turn = [this](Vec2 side) { return x * side.x + y * side.y; };
        return {turn(inner.x), turn(inner.y), (*this)(inner.at)};
    }

    float Determinant() const { return x.x * y.y - x.y * y.x; } // negative if mirrored
    Vec2 Inverse(Vec2 point) const;                             // 0, 0 if the determinant is 0
};

Vec2 UnitVector(float degrees); // 0 points to the right, 90 up

} // namespace engine
