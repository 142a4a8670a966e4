#pragma once

#include "game/catalogs/LevelData.h"

// Validation of level files. ValidationError returns a message for the log; empty if the data is valid.
namespace game
{

constexpr long long MaxLevelFileBytes = 4 << 20;

// What the game's assets offer to Journey levels.
struct LevelLimits
{
    struct Grid
    {
        int width = 0, height = 0;
    };
    std::vector<Grid> grids; // by LevelGridConfig::id; [0] is unused
    size_t faceCount = 0;    // of the tile style
};
LevelLimits ReadLevelLimits(); // only on the main thread

std::string ValidationError(const ClassicModeData& data, const std::string& mode, const std::string& path);
std::string ValidationError(const LevelCatalogConfig& catalog, const std::string& path);
std::string ValidationError(const JourneyLevelData& level, const LevelLimits& limits,
                            const std::string& path);

// Compares the size and the hash of a file with its catalog entry.
std::string ValidationError(const std::string& file, const LevelCatalogEntry& entry, const std::string& path);

std::string NormalizeHash(const std::string& hash); // lowercase, without dashes and surrounding spaces

int GetCatalogLevelCount(const LevelCatalogConfig& catalog);

} // namespace game
