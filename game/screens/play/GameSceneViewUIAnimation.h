#pragma once

#include "framework/ui/UIAnimationBase.h"

namespace game
{

// Open animation of the game screen: the top bar slides in, board and props fade in and grow.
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
