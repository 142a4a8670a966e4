#pragma once

#include "framework/core/Names.h"

namespace game
{

// How a screen comes and goes: a component on its top node, beside the screen. This one lets the child "root"
// give a little hop, and shrink away; others do as they like.
class UIAnimationBase : public Component
{
public:
    virtual Task PlayEnterAnimation(); // each time the screen becomes visible
    virtual Task PlayExitAnimation();  // the screen stays up to its end

protected:
    const Ref<Node> _root = FindChild("root");

private:
    void OnStart() override;
    void OnShow() override;

    Task Hop();
    Task Shrink();

    Task _playing; // one at a time
    bool _started = false;
};

} // namespace game
