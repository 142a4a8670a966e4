#pragma once

#include "sdk/uikit/UsingEngine.h"

namespace sdk
{

// Press animation for nodes of any scale: they shrink to `pressedScale` and return to the scale that they had
// when this was added. AddButtonListener has its own, which ends at 1: pass it BtnEffectType::None.
class ButtonScaleEffect : public Component
{
public:
    ButtonScaleEffect();

    float pressedScale = Setting("pressedScale", 0.8f);
    float transitionDuration = Setting("transitionDuration", 0.05f); // in seconds
};

} // namespace sdk
