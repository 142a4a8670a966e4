#pragma once

#include "game/catalogs/LevelData.h"

// Each says what makes a file useless, for the log, or nothing.
namespace game
{

std::string FaultIn(const ClassicModeData& data, const std::string& mode, const std::string& path);
std::string FaultIn(const LevelCatalogConfig& catalog, const std::string& path);
std::string FaultIn(const JourneyLevelData& level, const std::string& path);

int GetCatalogLevelCount(const LevelCatalogConfig& catalog);

} // namespace game
