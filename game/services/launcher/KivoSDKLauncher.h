#pragma once

#include "engine/tasks/Task.h"

// Starts the Kivo SDK for the game. The other classes in this folder are what the SDK needs from the game,
// whose internal name is QNGame.
namespace game::KivoSDKLauncher
{

// Throws if the SDK can't start. The game runs without it.
engine::Task Initialize();

} // namespace game::KivoSDKLauncher
