/*
 * Moves a hand node to world positions and plays its tap, press and release animations. The
 * repeating tap runs as a task in _loop, which ends when its target is gone or HideHand clears it.
 */
#include "game/board/GuideHandController.h"

namespace game
{

void GuideHandController::ShowHand(Vec2 world)
{
    node.Show();
    node.SetWorldPosition(world);
}

Task GuideHandController::PlayClickHandHint(Vec2 world)
{
    ShowHand(world);
    node.Play("up_idle");
    co_await Seconds(0.1f);
    node.Play("hit");
    co_await Seconds(0.4f);
    node.Play("up");
}

void GuideHandController::PlayClickHandHintLoop(Ref<Node> target)
{
    _loop = TapRepeatedly(std::move(target));
}

Task GuideHandController::TapRepeatedly(Ref<Node> target)
{
    while (target)
    {
        co_await PlayClickHandHint(target->WorldPosition());
        co_await Seconds(1);
    }
}

Task GuideHandController::PlayDragHandHint(Vec2 world)
{
    ShowHand(world);
    node.Play("hit");
    co_await Seconds(0.3f);
    node.Play("idle");
}

Task GuideHandController::MoveHand(Vec2 world, float seconds, Ease ease)
{
    // Both points are converted to the parent's space and only their difference is added to
    // position, so a constant offset between the two coordinates cancels out.
    return node.MoveTo(node.position + node.Parent()->ToLocal(world) -
                           node.Parent()->ToLocal(node.WorldPosition()),
                       seconds, std::move(ease));
}

void GuideHandController::PlayDragHandUp()
{
    node.Play("up");
}

void GuideHandController::HideHand()
{
    _loop = {};
    node.Hide();
}

} // namespace game
