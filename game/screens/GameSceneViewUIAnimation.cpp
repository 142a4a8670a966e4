/*
 * Brings the game scene in: the top part slides in from its own height away while the others grow
 * and fade in, all in the same time.
 */
#include "game/screens/GameSceneViewUIAnimation.h"

namespace game
{

Task GameSceneViewUIAnimation::PlayEnterAnimation()
{
    constexpr float EnterTime = 0.4f;
    // Finishes running tasks before the position is read; in mid-move, `place` would be a point on
    // the way and the top part would end there.
    _top->FinishTasks();
    Vec2 place = _top->position;
    _top->position.y += _top->Area().Size().y;
    std::vector<Task> parts{_top->MoveTo(place, EnterTime, Linear)};
    for (const Ref<Node>& part : {_board, _tilesContainer, _bottom})
    {
        part->scale = 0.9f;
        part->alpha = 0;
        parts.push_back(part->ScaleTo(1, EnterTime, Linear));
        parts.push_back(part->FadeTo(1, EnterTime));
    }
    return All(parts);
}

} // namespace game
