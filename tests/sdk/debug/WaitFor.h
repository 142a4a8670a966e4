#pragma once

#include "engine/tree/Scene.h"
#include <chrono>
#include <thread>

namespace sdk
{

// Runs frames in real time until the condition is true, for 20 s at most. For tests that use the network.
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
