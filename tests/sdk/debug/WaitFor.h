#pragma once

#include "engine/tree/Scene.h"
#include <chrono>
#include <thread>

namespace sdk
{

// Runs frames in real time until the condition is true. For tests that use the network. The limit of five
// minutes is only for broken programs: a busy machine must not reach it.
template <class Condition> bool WaitFor(Condition condition)
{
    using Clock = std::chrono::steady_clock;
    for (const auto end = Clock::now() + std::chrono::minutes(5); !condition() && Clock::now() < end;)
    {
        engine::Scene::Frame(0.001f);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return condition();
}

} // namespace sdk
