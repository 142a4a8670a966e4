#pragma once

#include "framework/core/UsingEngine.h"
#include "sdk/core/lifecycle/LifecycleController.h"

namespace game
{

// The logic of a screen, separate from its view: a component on the same node, created by
// UIView::CreateLogic. Its callbacks are called just before those of the same name in UIView.
class BaseLogic : public Component
{
public:
    Ref<sdk::LifecycleController> Controller() const { return _controller; }

protected:
    friend class UIView;

    virtual void Initialize() {} // called once; the screen's `args` are set
    virtual void OnBeforeStart() {}
    virtual void OnEnter() {}
    virtual void OnRefresh() {}
    virtual void OnDeviceBack() {}
    virtual void OnExit() {}

    // The controller tells whether the screen is topmost and the app in the foreground.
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
