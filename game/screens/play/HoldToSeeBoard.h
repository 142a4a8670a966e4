#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Fades a result screen out while the player holds it down, so that the board behind it can be seen.
class HoldToSeeBoard : public Component
{
private:
    void OnStart() override { HandleHold(); }
    Task HandleHold();

    const float _delay = Setting("delay", 0.f); // seconds until holding takes effect
    const Ref<Node> _cover = Child("cover");    // keeps other fingers from the buttons that can't be seen
};

} // namespace game
