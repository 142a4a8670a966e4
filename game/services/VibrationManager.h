#pragma once

#include "framework/ui/UIButton.h"

// The device's vibration (haptic feedback).
namespace game::VibrationManager
{

bool IsVibrationOn();
void SetVibration(bool isOn); // saved

void PlayVibration(Utility::BtnVibrationType type);
void PlayClickTileVibration();     // a tapped tile has no match
void PlayEliminateTileVibration(); // a pair was removed
void PlayUseHintVibration();

} // namespace game::VibrationManager
