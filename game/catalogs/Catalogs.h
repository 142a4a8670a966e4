#pragma once

#include "engine/tasks/Future.h"
#include "game/catalogs/LevelData.h"
#include "game/player/GameTypes.h"
#include <memory>

// Access to the levels: those shipped with the game, or newer ones, which are downloaded in the background.
// Files are parsed and validated on worker threads (LevelValidation.h); an invalid file is logged and treated
// as missing. Without a valid level, Classic deals a shipped one or TileGenerator::FallbackStage, and the
// Journey shows a message instead of starting the level (JourneyLogic::LoadLevel).
namespace game
{

namespace ClassicLevelCatalogLogic
{
// The levels of Easy, Normal or Hard; nullptr if any of the three files is invalid.
engine::Future<std::shared_ptr<const ClassicModeData>> EnsureClassicDataAsync(ENumGameMode mode);

// The same from the shipped levels, also if newer ones are in use.
engine::Future<std::shared_ptr<const ClassicModeData>> LoadShippedClassicDataAsync(ENumGameMode mode);

void TryRefreshRemoteLevelCatalog(); // downloads newer levels, if there are any
} // namespace ClassicLevelCatalogLogic

namespace JourneyLevelCatalogLogic
{
using Level = std::shared_ptr<const JourneyLevelData>;

engine::Task InitAsync(); // selects the shipped or the downloaded catalog

// Levels count from 1; after the last one, the first follows. nullptr if the level is invalid. Loaded levels
// are cached in memory.
engine::Future<Level> EnsureLevelDataAsync(int level);

int CurrentLevelCount(); // 0: no catalog is loaded yet
std::string CurrentConfigVersion();

// Loads the next levels into memory in the background.
void PrefetchNextLevelData(int currentLevel);
} // namespace JourneyLevelCatalogLogic

} // namespace game
