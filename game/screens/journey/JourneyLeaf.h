#pragma once

#include "framework/core/UsingEngine.h"
#include "game/player/GameTypes.h"

namespace game
{

// One level on the Journey page of the menu, drawn as a leaf.
class JourneyLeaf : public Component
{
public:
    enum class State { Waiting, Current, Cleared };
    void Show(int level, ENumGameMode difficulty, State state);
};

} // namespace game
