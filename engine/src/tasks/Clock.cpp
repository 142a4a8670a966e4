#include "Engine.h"
#include "engine/core/Random.h"
#include <random>

namespace engine
{

double Clock::Game()
{
    return Engine::game.now;
}
double Clock::Real()
{
    return Engine::real.now;
}
long Clock::FrameNumber()
{
    return Engine::frameNumber;
}
float Clock::FrameSeconds()
{
    return Engine::frameSeconds;
}
void Clock::SetSpeed(float speed)
{
    Engine::speed = speed;
}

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
