#include "game/flow/PlayerData.h"

namespace game
{

GameProp* PlayerData::GetProp(PropConfig::PropType type)
{
    for (GameProp* prop : {&HintProp, &UndoProp, &HammerProp, &ShuffleProp})
        if (prop->PropType() == type)
            return prop;
    return nullptr;
}

void PlayerData::RefreshDailyFreeAdToday()
{
    for (GameProp* prop : {&HintProp, &UndoProp, &HammerProp, &ShuffleProp})
        prop->RefreshDailyFreeAdToday();
}

bool PlayerData::CheckItemUnlockStatus()
{
    return HintProp.CheckUnlockShow() || UndoProp.CheckUnlockShow() || HammerProp.CheckUnlockShow() ||
           ShuffleProp.CheckUnlockShow();
}

} // namespace game
