#pragma once

#include "game/catalogs/LevelData.h"
#include <memory>

// Reads the files of levels, from any thread. Null: it can't be used, which is logged.
namespace game
{

std::shared_ptr<LevelCatalogConfig> ReadLevelCatalog(const std::string& file, const std::string& path);

std::shared_ptr<JourneyLevelData> ReadJourneyLevel(const std::string& file, const LevelCatalogEntry& entry,
                                                   const std::string& path);

// The id of its entry is that of the mode, an ENumGameMode.
std::shared_ptr<ClassicModeData> ReadClassicMode(const std::string& file, const LevelCatalogEntry& entry,
                                                 const std::string& path);

} // namespace game
