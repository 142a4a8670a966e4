#include "engine/core/Random.h"
#include <random>

namespace engine
{

static std::mt19937 generator;

void Random::Seed(unsigned seed)
{
    generator.seed(seed);
}

float Random::Float(float from, float to)
{
    return std::uniform_real_distribution(from, to)(generator);
}

int Random::Int(int from, int below)
{
    return std::uniform_int_distribution(from, below - 1)(generator);
}

} // namespace engine
