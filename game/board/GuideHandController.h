#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// The animated hand that shows the player where to tap or drag. Its animations are in the node's template.
class GuideHandController : public Component
{
public:
    Task PlayClickHandHint(Vec2 world);           // taps once and stays visible
    void PlayClickHandHintLoop(Ref<Node> target); // follows it until HideHand
    Task PlayDragHandHint(Vec2 world);            // presses and holds
    Task MoveHand(Vec2 world, float seconds, Ease ease);
    void PlayDragHandUp(); // releases and stays visible
    void HideHand();

private:
    void ShowHand(Vec2 world);
    Task TapRepeatedly(Ref<Node> target);

    Task _loop;
};

} // namespace game
