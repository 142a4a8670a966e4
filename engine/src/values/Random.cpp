#include "engine/values/Random.h"
#include <cstdint>
#include <random>

#pragma STDC FP_CONTRACT OFF // no fused multiply-add, which rounds differently

// std::mt19937 gives the same numbers on all platforms. The standard distributions don't, so none is used.
namespace engine
{

static std::mt19937 generator;

void Random::Seed(unsigned seed)
{
    generator.seed(seed);
}

float Random::Float(float from, float to)
{
    float part = float(generator() >> 8) / (1 << 24);
    return from + (to - from) * part;
}

// Takes the high half of random number * range. Draws again for the few numbers that would cause a bias.
int Random::Int(int from, int below)
{
    if (below <= from)
        return from;
    std::uint32_t range = std::uint32_t(below) - std::uint32_t(from), surplus = -range % range;
    std::uint64_t product = 0;
    do
        product = std::uint64_t(generator()) * range;
    while (std::uint32_t(product) < surplus);
    return int(std::uint32_t(from) + std::uint32_t(product >> 32));
}

} // namespace engine
