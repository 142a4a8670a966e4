#pragma once

#include <string>

// The game's sounds, by name.
namespace game::AudioManager
{

void PlaySoundByName(const std::string& name);
void StopSoundByChannel(const std::string& name); // the latest of that name

} // namespace game::AudioManager
