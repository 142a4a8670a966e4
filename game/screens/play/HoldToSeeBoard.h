#pragma once

#include "framework/core/Names.h"

namespace game
{

// A result that fades as long as a finger rests on it, so that the player sees the board behind it.
class HoldToSeeBoard : public Component
{
private:
    void OnStart() override { LetBoardBeSeen(); }
    Task LetBoardBeSeen();

    const float _from = Setting("from", 0.f); // seconds after the result has come
};

} // namespace game
