#pragma once

#include "engine/core/Scene.h"
#include <chrono>
#include <thread>

namespace sdk
{

// Lets frames pass until it is so, for 20 seconds at most. What comes over the net takes real time.
template <class Condition> bool WaitFor(Condition condition)
{
    using Clock = std::chrono::steady_clock;
    for (const auto end = Clock::now() + std::chrono::seconds(20); !condition() && Clock::now() < end;)
    {
        engine::Scene::Frame(0.001f);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return condition();
}

} // namespace sdk
