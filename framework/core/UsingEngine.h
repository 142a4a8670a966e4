#pragma once

#include "engine/tree/Component.h"

// Makes the names of namespace engine available in namespace game.
namespace game
{
using namespace engine;
}
