#pragma once

#include "framework/ui/UIAnimationBase.h"

namespace game
{

// How the game's screen comes: the top bar slides in, the board and the props grow out of the pond.
class GameSceneViewUIAnimation : public UIAnimationBase
{
private:
    Task PlayEnterAnimation() override;
    Task PlayExitAnimation() override { return {}; }

    const Ref<Node> _top = Child("obj_top"), _topGuide = Child("obj_guide_top");
    const Ref<Node> _board = Child("obj_board");
    const Ref<Node> _tilesContainer = Child("obj_tiles_container");
    const Ref<Node> _bottom = Child("obj_bottom");
};

} // namespace game
