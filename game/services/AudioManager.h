#pragma once

#include "framework/ui/UIButton.h"

// The game's music, and its sounds by name.
namespace game::AudioManager
{

void Init(); // the music begins, for as long as the game runs

// Both are kept for the next start.
void SetBgmMute(bool isMute);
void SetSoundMute(bool isMute);

void PlayButtonClickSound(Utility::BtnSoundType type);
void PlaySoundByName(const std::string& name, float pitch = 1);
void PlayPairSound();                             // pairs in quick succession make a melody
void StopSoundByChannel(const std::string& name); // the latest of that name

} // namespace game::AudioManager
