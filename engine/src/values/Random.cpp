#include "engine/core/Random.h"
#include <cstdint>
#include <random>

#pragma STDC FP_CONTRACT OFF // some machines would round once less

// The standard library's distributions give other numbers on other machines; its generator does not.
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

// The high half of a product with the range; the few numbers that would prefer some results are thrown again.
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
