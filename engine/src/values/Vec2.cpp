#include "engine/core/Vec2.h"
#include <algorithm>
#include <cmath>

namespace engine
{

float Length(Vec2 v)
{
    return std::hypot(v.x, v.y);
}

Vec2 OnCurve(const std::vector<Vec2>& points, float part) // straight here
{
    float at = std::clamp(part, 0.f, 1.f) * (points.size() - 1);
    size_t i = std::min(size_t(at), points.size() - 2);
    return Mix(points[i], points[i + 1], at - i);
}

} // namespace engine
