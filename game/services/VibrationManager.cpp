#include "game/services/VibrationManager.h"

#include "engine/core/Format.h"
#include "framework/core/LogKit.h"

namespace game
{

using enum Utility::BtnVibrationType;

void VibrationManager::PlayVibration(Utility::BtnVibrationType type)
{
    if (type != None)
        LogKit::I("VibrationManager PlayVibration : " + ToText(type));
}

void VibrationManager::PlayClickTileVibration()
{
    PlayVibration(HeavyImpact);
}
void VibrationManager::PlayEliminateTileVibration()
{
    PlayVibration(LightImpact);
}
void VibrationManager::PlayUseHintVibration()
{
    PlayVibration(HeavyImpact);
}

} // namespace game
