#pragma once

#include "engine/core/Scene.h"
#include <chrono>
#include <thread>

namespace sdk
{

// Lets frames pass until it is so. What comes over the net takes real time.
template <class Condition> bool WaitFor(Condition condition)
{
    for (int i = 0; i < 3000 && !condition(); ++i)
    {
        engine::Scene::Frame(0.001f);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return condition();
}

} // namespace sdk
