#pragma once

#include "engine/core/Later.h"
#include "game/catalogs/LevelData.h"
#include "game/flow/GameTypes.h"
#include <memory>

// The levels that the game has: those that came with it, or newer ones from the content server, which are
// fetched while it goes on. Files are read and checked in the background; a file with a fault in it is logged
// and counts as missing.
namespace game
{

namespace ClassicLevelCatalogLogic
{
// Of Easy, Normal or Hard; none when the set of the three can't be used.
engine::Later<std::shared_ptr<const ClassicModeData>> EnsureClassicDataAsync(ENumGameMode mode);

void TryRefreshRemoteLevelCatalog(); // looks for newer levels
} // namespace ClassicLevelCatalogLogic

namespace JourneyLevelCatalogLogic
{
using Level = std::shared_ptr<const JourneyLevelData>;

engine::Task InitAsync(); // chooses the catalog

// By its number from 1; numbers beyond the last begin anew. None when it can't be used. One that was
// loaded before is there at once: GetCachedLevelData.
engine::Later<Level> EnsureLevelDataAsync(int level);

int CurrentLevelCount(); // 0: there is no catalog yet
std::string CurrentConfigVersion();

// While this level is played, the next ones are read.
void PrefetchNextLevelData(int currentLevel);
} // namespace JourneyLevelCatalogLogic

} // namespace game
