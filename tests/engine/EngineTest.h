#pragma once

#include "engine/tree/Component.h"
#include "engine/tree/Scene.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace engine
{

// Log of what happened, in order; tests compare it.
inline std::string eventLog;

struct EngineTest : testing::Test
{
    Player player;
    EngineTest() { eventLog.clear(); }

    template <class T> static Ref<T> Make(const std::string& name = "actor")
    {
        return Scene::Root().Add(name)->Add<T>();
    }
};

} // namespace engine
