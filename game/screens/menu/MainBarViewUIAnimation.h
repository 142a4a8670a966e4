#pragma once

#include "framework/ui/UIAnimationBase.h"

namespace game
{

// The menu fades in, and away while a game comes.
class MainBarViewUIAnimation : public UIAnimationBase
{
private:
    Task PlayEnterAnimation() override
    {
        node.alpha = 0;
        return node.FadeTo(1, 0.2f, Linear);
    }
    Task PlayExitAnimation() override { return node.FadeTo(0, 0.2f, Linear); }
};

} // namespace game
