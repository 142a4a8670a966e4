/*
 * Easing functions that lead from 0 at t = 0 to 1 at t = 1. Several Out variants are the In
 * variant turned around, 1 - In(1 - t), so OutQuad(0.25) is 0.4375.
 */
#include "engine/values/Ease.h"
#include <cmath>

namespace engine
{

constexpr float Pi = 3.14159265f;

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
    return t < 0.5f ? 2 * t * t : 1 - 2 * InQuad(1 - t);
}

float InCubic(float t)
{
    return t * t * t;
}

float OutCubic(float t)
{
    return 1 - InCubic(1 - t);
}

float InSine(float t)
{
    return 1 - std::cos(t * Pi / 2);
}

float OutSine(float t)
{
    return std::sin(t * Pi / 2);
}

float InOutSine(float t)
{
    return (1 - std::cos(t * Pi)) / 2;
}

// With this amount, InBack and OutBack overshoot by 10%.
constexpr float TenPercentOvershoot = 1.70158f;

// Dips below 0 before it rises: by 0.125 at t = 0.5 with amount 2. Amount 0 gives a plain cubic.
static float InBackBy(float t, float amount)
{
    return t * t * ((amount + 1) * t - amount);
}

float InBack(float t)
{
    return InBackBy(t, TenPercentOvershoot);
}

float OutBack(float t)
{
    return 1 - InBack(1 - t);
}

Ease Overshoot(float amount)
{
    return [amount](float t) { return 1 - InBackBy(1 - t, amount); };
}

} // namespace engine
