#include "engine/values/Vec2.h"
#include <algorithm>
#include <cmath>

namespace engine
{

float Length(Vec2 v)
{
    return std::hypot(v.x, v.y);
}

// A point on a Catmull-Rom spline through all points. `at` is an index: 1.5 is halfway from [1] to [2].
static Vec2 OnSpline(const std::vector<Vec2>& points, float at)
{
    size_t last = points.size() - 1, i = std::min(size_t(at), last - 1);
    Vec2 b = points[i], c = points[i + 1];
    Vec2 a = i > 0 ? points[i - 1] : c;
    Vec2 d = i + 2 <= last ? points[i + 2] : c + (c - b);
    float u = at - float(i);
    return (b * 2 + (c - a) * u + (a * 2 - b * 5 + c * 4 - d) * u * u + (b * 3 - a - c * 3 + d) * u * u * u) *
           0.5f;
}

constexpr int StepsBetweenPoints = 10; // samples per segment, to measure its length

Vec2 PointOnSpline(const std::vector<Vec2>& points, float part)
{
    if (points.size() < 2)
        return points.empty() ? Vec2{} : points[0];

    std::vector<float> lengths{0}; // length of the curve up to each sample
    Vec2 before = points[0];
    int steps = int(points.size() - 1) * StepsBetweenPoints;
    for (int i = 1; i <= steps; ++i)
    {
        Vec2 here = OnSpline(points, float(i) / StepsBetweenPoints);
        lengths.push_back(lengths.back() + Length(here - std::exchange(before, here)));
    }
    float wanted = lengths.back() * std::clamp(part, 0.f, 1.f);
    auto next = std::upper_bound(lengths.begin() + 1, lengths.end() - 1, wanted);
    float step = next[0] - next[-1];
    float at = float(next - lengths.begin()) - (step > 0 ? (next[0] - wanted) / step : 0);
    return OnSpline(points, at / StepsBetweenPoints);
}

} // namespace engine
