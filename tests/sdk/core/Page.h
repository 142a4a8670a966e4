#pragma once

#include "engine/tree/Scene.h"
#include "kit/Player.h"
#include "sdk/core/lifecycle/LifecycleController.h"
#include "sdk/core/navigation/Navigator.h"
#include <gtest/gtest.h>

namespace sdk
{

using engine::Ref;

// Log of what happened, in order; tests compare it.
inline std::string eventLog;

// A page whose route is the name of its node.
class Page : public engine::Component, public INavigable
{
public:
    sdk::RoutePath RoutePath() const override { return sdk::RoutePath(node.name); }
    Ref<LifecycleController> Controller() override { return node.Get<LifecycleController>(); }

    void OnNavigationCreate() override { eventLog += node.name + "+ "; }
    void OnNavigationDestroy() override { eventLog += node.name + "- "; }
    void OnNavigationTransitionIn() override { eventLog += node.name + " in "; }
    void OnNavigationTransitionOut() override { eventLog += node.name + " out "; }
};

struct PageTest : testing::Test
{
    engine::Player player;
    Navigator& navigator = Navigator::Instance();
    PageTest() { eventLog.clear(); } // the previous test's program logs until now

    static Ref<Page> Make(const std::string& name) { return engine::Scene::Root().Add(name)->Add<Page>(); }
    Ref<Page> Open(const std::string& name)
    {
        Ref<Page> page = Make(name);
        navigator.NavigateTo(page);
        return page;
    }

    static std::string TakeEvents() { return std::exchange(eventLog, {}); } // since the last call
};

} // namespace sdk
