#pragma once

#include "framework/ui/UIAnimationBase.h"

namespace game
{

// Fades the main menu in when it opens, and out when it closes.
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
