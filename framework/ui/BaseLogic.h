#pragma once

#include "framework/core/Names.h"
#include "sdk/core/lifecycle/LifecycleController.h"

namespace game
{

// What a screen does, apart from how it looks: a component on the same node, made by the screen. Each of
// these comes just before the screen's own of that name.
class BaseLogic : public Component
{
public:
    Ref<sdk::LifecycleController> Controller() const { return _controller; }

protected:
    friend class UIView;

    virtual void Initialize() {} // the screen has its arguments
    virtual void OnBeforeStart() {}
    virtual void OnEnter() {}
    virtual void OnRefresh() {}
    virtual void OnDeviceBack() {}
    virtual void OnExit() {}

    // Follows whether the screen is on top and the game in front.
    virtual Ref<sdk::LifecycleController> BuildController() { return node.Add<sdk::LifecycleController>(); }

private:
    void Setup()
    {
        _controller = BuildController();
        Initialize();
    }

    Ref<sdk::LifecycleController> _controller;
};

} // namespace game
