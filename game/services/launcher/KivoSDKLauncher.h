#pragma once

#include "engine/tasks/Task.h"

// Starts the Kivo SDK for the game. The other classes in this folder are what the SDK needs from the game,
// whose internal name is QNGame.
namespace game::KivoSDKLauncher
{

// Completes even if parts of the SDK have failed to start; the game runs without them.
engine::Task Initialize();

} // namespace game::KivoSDKLauncher
