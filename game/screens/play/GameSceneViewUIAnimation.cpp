/*
 * Starts the entry moves of all bars and board parts together and returns one task that covers
 * them.
 */
#include "game/screens/play/GameSceneViewUIAnimation.h"

namespace game
{

Task GameSceneViewUIAnimation::PlayEnterAnimation()
{
    constexpr float EnterTime = 0.4f;
    std::vector<Task> parts;
    for (const Ref<Node>& bar : {_top, _topGuide})
    {
        // Ends a slide that is still running, so that endPosition is the bar's resting place and
        // not a point on the way.
        bar->FinishTasks();
        Vec2 endPosition = bar->position;
        bar->position.y += bar->Area().Size().y;
        parts.push_back(bar->MoveTo(endPosition, EnterTime, Linear));
    }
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
