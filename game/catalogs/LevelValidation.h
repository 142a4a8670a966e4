#pragma once

#include "game/catalogs/LevelData.h"
#include "game/player/GameTypes.h"

// Validation of level files. ValidationError returns a message for the log; empty if the data is valid.
namespace game
{

constexpr long long MaxLevelFileBytes = 4 << 20;

std::string ValidationError(const ClassicModeData& data, const std::string& mode, const std::string& path);
std::string ValidationError(const LevelCatalogConfig& catalog, const std::string& path);
std::string ValidationError(const JourneyLevelData& level, const std::string& path);

// Returns why players can't clear a level, for the log; empty if no reason was found. Only for levels that are
// being downloaded: one that is already in use can still be played, with a hammer.
std::string ClearingError(const ClassicModeData& data, ENumGameMode mode, const std::string& path);
std::string ClearingError(const JourneyLevelData& level, const std::string& path);

// Compares the size and the hash of a file with its catalog entry.
std::string ValidationError(const std::string& file, const LevelCatalogEntry& entry, const std::string& path);

std::string NormalizeHash(const std::string& hash); // lowercase, without dashes and surrounding spaces

int GetCatalogLevelCount(const LevelCatalogConfig& catalog);

} // namespace game
