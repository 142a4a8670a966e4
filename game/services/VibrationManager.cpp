/*
 * Plays haptic pulses for buttons and game events, if the player's saved setting and the device
 * allow it. The named methods only choose a strength; PlayVibration does the checks and looks up
 * the pulse.
 */
#include "game/services/VibrationManager.h"

#include "engine/values/Format.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/player/PrefsDefines.h"
#include "sdk/core/device/VibrationService.h"

namespace game
{

using enum Utility::BtnVibrationType;

bool VibrationManager::IsVibrationOn()
{
    // Vibration is on until the player has switched it off.
    return App::LocalStorage->GetData(PrefsDefines::VibrationStatus, true);
}

void VibrationManager::SetVibration(bool isOn)
{
    // Avoids writing to storage when nothing changes.
    if (isOn == IsVibrationOn())
        return;
    App::LocalStorage->SetData(PrefsDefines::VibrationStatus, isOn);
    App::LocalStorage->Save();
}

void VibrationManager::PlayVibration(Utility::BtnVibrationType type)
{
    if (type == None || !IsVibrationOn() || !sdk::VibrationService::HasVibrator())
        return;
    LogKit::I("VibrationManager PlayVibration : " + ToText(type));
    namespace Pulse = sdk::VibrationService;
    // Indexed by the enum's number, so the entries must keep the order of BtnVibrationType. The
    // null entry belongs to None, which has already returned above.
    static constexpr void (*pulses[])(){nullptr,        Pulse::Light,   Pulse::Medium, Pulse::Heavy,
                                        Pulse::Success, Pulse::Warning, Pulse::Error};
    pulses[int(type)]();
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
