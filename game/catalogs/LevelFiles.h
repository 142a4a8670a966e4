#pragma once

#include "game/catalogs/LevelData.h"
#include <memory>

// Parses and validates level files, on any thread. Returns nullptr for an invalid file, which is logged.
namespace game
{

std::shared_ptr<LevelCatalogConfig> ReadLevelCatalog(const std::string& file, const std::string& path);

std::shared_ptr<JourneyLevelData> ReadJourneyLevel(const std::string& file, const LevelCatalogEntry& entry,
                                                   const std::string& path);

// `entry.id` is the ENumGameMode, for log messages.
std::shared_ptr<ClassicModeData> ReadClassicMode(const std::string& file, const LevelCatalogEntry& entry,
                                                 const std::string& path);

} // namespace game
