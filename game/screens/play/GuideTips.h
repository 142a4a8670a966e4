#pragma once

#include "framework/core/Names.h"

namespace game
{

// What the tutorial makes of the game's screen: nothing but the board, below it what the player can learn from
// the next pair, and a way out.
class GuideTips : public Component
{
public:
    GuideTips();

private:
    void ShowStep();
    void Rejoice();

    const Ref<Node> _tip = Child("obj_guide_tip");
};

} // namespace game
