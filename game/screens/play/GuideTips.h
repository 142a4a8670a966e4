#pragma once

#include "framework/core/Names.h"

namespace game
{

// The game's screen during the tutorial: only the board, below it a tip about the next pair, and a way out.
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
