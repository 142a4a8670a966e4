#pragma once

#include "framework/core/Names.h"
#include "game/flow/GameTypes.h"

namespace game
{

// A level on the Journey's page.
class JourneyLeaf : public Component
{
public:
    enum class State { Waiting, Current, Cleared };
    void Show(int level, ENumGameMode difficulty, State state);
};

} // namespace game
