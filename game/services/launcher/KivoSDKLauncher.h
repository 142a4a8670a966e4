#pragma once

#include "engine/core/Task.h"

// Starts the maker's SDK for the game.
namespace game::KivoSDKLauncher
{

// Always ends well: the game goes on without whatever part of the SDK has failed.
engine::Task Initialize();

} // namespace game::KivoSDKLauncher
