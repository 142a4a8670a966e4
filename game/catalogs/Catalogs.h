#pragma once

#include "engine/core/Later.h"
#include "game/catalogs/LevelData.h"
#include "game/flow/GameTypes.h"
#include <memory>

// The levels that the game has. Files are read and checked in the background; a file with a fault in it is logged
// and counts as missing.
namespace game
{

namespace ClassicLevelCatalogLogic
{
// Of Easy, Normal or Hard; none when the set of the three can't be used.
engine::Later<std::shared_ptr<const ClassicModeData>> EnsureClassicDataAsync(ENumGameMode mode);
} // namespace ClassicLevelCatalogLogic

namespace JourneyLevelCatalogLogic
{
// By its number from 1; numbers beyond the last begin anew. None when it can't be used.
engine::Later<std::shared_ptr<const JourneyLevelData>> EnsureLevelDataAsync(int level);
} // namespace JourneyLevelCatalogLogic

} // namespace game
