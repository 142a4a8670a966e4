#pragma once

#include "framework/core/Names.h"
#include "game/flow/player/PropConfig.h"

namespace game
{

// One kind of thing in a gift of the Journey, and how many of it.
class RewardItemView : public Component
{
public:
    void Init(PropConfig::PropType type, int count);
};

} // namespace game
