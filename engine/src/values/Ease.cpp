#include "engine/core/Ease.h"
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

} // namespace engine
