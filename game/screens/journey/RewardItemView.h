#pragma once

#include "framework/core/UsingEngine.h"
#include "game/player/PropConfig.h"

namespace game
{

// One item of a Journey gift: its icon and count.
class RewardItemView : public Component
{
public:
    void Init(PropConfig::PropType type, int count);
};

} // namespace game
