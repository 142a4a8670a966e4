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

ModeTopData* PlayerData::GetModeTopData(ENumGameMode mode)
{
    return mode == ENumGameMode::Easy     ? &_easy
           : mode == ENumGameMode::Normal ? &_normal
           : mode == ENumGameMode::Hard   ? &_hard
                                          : nullptr;
}

} // namespace game
