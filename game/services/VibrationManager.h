#pragma once

#include "framework/ui/UIButton.h"

// The vibration of the phone.
namespace game::VibrationManager
{

bool IsVibrationOn();
void SetVibration(bool isOn); // kept for the next start

void PlayVibration(Utility::BtnVibrationType type);
void PlayClickTileVibration();     // a tile without a twin
void PlayEliminateTileVibration(); // a pair has gone
void PlayUseHintVibration();

} // namespace game::VibrationManager
