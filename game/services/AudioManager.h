#pragma once

#include "framework/ui/UIButton.h"

// Plays the background music, and sound effects by file name.
namespace game::AudioManager
{

void Init(); // starts the background music, which loops

// Both settings are saved.
void SetBgmMute(bool isMute);
void SetSoundMute(bool isMute);

void PlayButtonClickSound(Utility::BtnSoundType type);
void PlaySoundByName(const std::string& name);
void StopSoundByChannel(const std::string& name); // stops the latest sound of that name

} // namespace game::AudioManager
