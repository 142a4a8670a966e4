#pragma once

#include "framework/core/Names.h"

namespace game
{

// The hand that shows the player where to touch. Its template has the animations.
class GuideHandController : public Component
{
public:
    Task PlayClickHandHint(Vec2 world);     // taps once, and stays
    void PlayClickHandHintLoop(Vec2 world); // again and again, until it is hidden
    Task PlayDragHandHint(Vec2 world);      // presses, and stays down
    Task MoveHand(Vec2 world, float seconds, Ease ease);
    void PlayDragHandUp(); // and disappears, so that the twin below it is seen
    void HideHand();

private:
    void ShowHand(Vec2 world);
    Task TapOnAndOn(Vec2 world);

    Task _loop;
};

} // namespace game
