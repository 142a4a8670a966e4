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

    const float _delay = Setting("from", 0.f); // enabled so many seconds after the result has appeared
};

} // namespace game
