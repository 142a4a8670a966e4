#pragma once

#include "game/catalogs/LevelData.h"

// Each says what makes a file useless, for the log, or nothing.
namespace game
{

std::string FaultIn(const ClassicModeData& data, const std::string& mode, const std::string& path);
std::string FaultIn(const LevelCatalogConfig& catalog, const std::string& path);
std::string FaultIn(const JourneyLevelData& level, const std::string& path);

// Whether it is the very file that the catalog means.
std::string FaultIn(const std::string& file, const LevelCatalogEntry& entry, const std::string& path);

std::string NormalizeHash(const std::string& hash); // small letters, no blanks and dashes

int GetCatalogLevelCount(const LevelCatalogConfig& catalog);

} // namespace game
