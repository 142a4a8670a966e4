#pragma once

#include "engine/assets/Data.h"
#include "game/catalogs/LevelValidation.h"
#include <memory>
#include <stdexcept>

// Parses and validates level files, on any thread. Returns nullptr for an invalid file, which is logged.
namespace game
{

std::shared_ptr<LevelCatalogConfig> ReadLevelCatalog(const std::string& file, const std::string& path);

std::shared_ptr<JourneyLevelData> ReadJourneyLevel(const std::string& file, const LevelLimits& limits,
                                                   const std::string& path);

// Also compares the file with its catalog entry, which has its size and hash.
std::shared_ptr<JourneyLevelData> ReadDownloadedJourneyLevel(const std::string& file,
                                                             const LevelCatalogEntry& entry,
                                                             const LevelLimits& limits,
                                                             const std::string& path);

// `entry.id` is the ENumGameMode.
std::shared_ptr<ClassicModeData> ReadClassicMode(const std::string& file, const LevelCatalogEntry& entry,
                                                 const std::string& path);

// Only parses. Throws on syntax errors and on values of a wrong type.
template <class Record> std::shared_ptr<Record> ParseJsonOrThrow(const std::string& json)
{
    auto record = std::make_shared<Record>();
    if (auto read = engine::FromJson(json, *record); !read || !read.error.empty())
        throw std::runtime_error(read.error);
    return record;
}

} // namespace game
