#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Adapts the game screen to the tutorial: a tip for the next pair and a skip button replace score and props.
class GuideTips : public Component
{
public:
    GuideTips();

private:
    void ShowStep();

    const Ref<Node> _tip = Child("obj_guide_tip");
};

} // namespace game
