#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// The enter and exit animations of a screen: a component on the same node as its UIView. By default the
// child "root" bounces slightly, and shrinks at the end; derived classes can override both.
class UIAnimationBase : public Component
{
public:
    virtual Task PlayEnterAnimation(); // each time the screen becomes visible
    virtual Task PlayExitAnimation();  // the screen is removed when it has ended

protected:
    const Ref<Node> _root = FindChild("root");

private:
    void OnStart() override;
    void OnShow() override;

    Task Bounce();
    Task Shrink();

    Task _playing; // starting another one stops it
    bool _started = false;
};

} // namespace game
