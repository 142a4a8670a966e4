/*
 * Provides easing functions of a progress from 0 to 1, and interpolates in straight lines between
 * points or keys.
 */
#include "engine/core/Curve.h"
#include "engine/core/Ease.h"
#include "engine/core/Vec2.h"
#include <algorithm>
#include <cmath>

namespace engine
{

float Linear(float t)
{
    return t;
}
float InQuad(float t)
{
    return t * t;
}
float OutQuad(float t)
{
    return 1 - InQuad(1 - t);
}
float InOutQuad(float t)
{
    return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t);
}
float OutCubic(float t)
{
    return 1 - (1 - t) * (1 - t) * (1 - t);
}
float OutSine(float t)
{
    return std::sin(t * 1.57079633f);
}
float InBack(float t)
{
    return t * t * (2.70158f * t - 1.70158f);
}
float OutBack(float t)
{
    return 1 - InBack(1 - t);
}
float Length(Vec2 v)
{
    return std::hypot(v.x, v.y);
}

// Needs two points or more. Each segment takes an equal share of `part`, whatever its length: with
// 4 points, 0.5 is halfway from [1] to [2].
Vec2 OnCurve(const std::vector<Vec2>& points, float part) // straight here
{
    float at = std::clamp(part, 0.f, 1.f) * (points.size() - 1);
    size_t i = std::min(size_t(at), points.size() - 2);
    return Mix(points[i], points[i + 1], at - i);
}

// Needs a key. Before the first key its value holds, after the last key that one's.
float Curve::operator()(float time) const // straight here
{
    for (size_t i = 1; i < keys.size(); ++i)
        if (time < keys[i].time)
            return Mix(keys[i - 1].value, keys[i].value,
                       std::max(0.f, (time - keys[i - 1].time) / (keys[i].time - keys[i - 1].time)));
    return keys.back().value;
}

} // namespace engine
