/*
 * Evaluates a curve given by keys, which must be sorted by time. A time outside the keys is first
 * brought into their range by Wrap; then a binary search finds the keys around it, and Interpolate
 * computes the value between them.
 */
#include "engine/values/Curve.h"
#include "engine/values/Vec2.h"
#include <algorithm>
#include <cmath>

namespace engine
{

static float Bezier(float a, float b, float c, float d, float u)
{
    float v = 1 - u;
    return v * v * v * a + 3 * v * v * u * b + 3 * v * u * u * c + u * u * u * d;
}

// A cubic Bezier curve between two keys. Its control points lie on the slopes of the keys.
static float Interpolate(const Curve::Key& from, const Curve::Key& to, float time)
{
    // An infinite slope makes a step: the value holds until the next key.
    if (!std::isfinite(from.slopeOut) || !std::isfinite(to.slopeIn))
        return from.value;
    float length = to.time - from.time;
    float left = from.weightOut > 0 ? from.weightOut : 1 / 3.f,
          right = to.weightIn > 0 ? to.weightIn : 1 / 3.f;
    // Finds the curve parameter at which the Bezier curve of time reaches `part`, then uses it for
    // the values.
    float part = (time - from.time) / length, low = 0, high = 1;
    for (int i = 0; i < 24; ++i) // bisection, up to the precision of a float
    {
        float middle = (low + high) / 2;
        (Bezier(0, left, 1 - right, 1, middle) < part ? low : high) = middle;
    }
    return Bezier(from.value, from.value + from.slopeOut * left * length,
                  to.value - to.slopeIn * right * length, to.value, low);
}

static float Wrap(float time, float begin, float end, Curve::WrapMode beyond)
{
    float length = end - begin;
    if (beyond == Curve::WrapMode::Clamp || !(length > 0))
        return std::clamp(time, begin, end);
    // With keys from 0 to 2, time 3.5 is 1.75 periods: repeating gives 1.5, PingPong 0.5, as odd
    // periods run backwards.
    float periods = (time - begin) / length, period = std::floor(periods), part = periods - period;
    bool isMirrored = beyond == Curve::WrapMode::PingPong && std::fmod(period, 2.f) != 0;
    return begin + length * (isMirrored ? 1 - part : part);
}

float Curve::operator()(float time) const
{
    if (keys.empty())
        return 0;
    float begin = keys.front().time, end = keys.back().time;
    if (time < begin || time > end)
        time = Wrap(time, begin, end, time < begin ? before : after);
    // The first key later than `time`, so the two keys passed to Interpolate never have equal
    // times.
    auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.begin())
        return keys.front().value;
    return next == keys.end() ? keys.back().value : Interpolate(next[-1], *next, time);
}

} // namespace engine
