#pragma once

#include "engine/core/Component.h"

// The one place where the engine's names become the game's own.
namespace game
{
using namespace engine;
}
