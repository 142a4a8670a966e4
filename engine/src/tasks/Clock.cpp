#include "Engine.h"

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

} // namespace engine
