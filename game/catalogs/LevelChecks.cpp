/*
 * Checks parsed level data and returns the first fault as a log message, or an empty text if there
 * is none. The Classic check walks through four pools and asks a private FaultIn what a single
 * level lacks. The catalog check first gets the level count, because the ids of the entries are
 * measured against it. The functions keep no state and don't change the data.
 */
#include "game/catalogs/LevelChecks.h"

#include "engine/core/Format.h"
#include "game/board/rules/TileFunc.h"
#include <algorithm>
#include <set>

namespace game
{

using engine::Format;

namespace
{

std::string Trimmed(const std::string& text)
{
    constexpr const char* blanks = " \t\r\n";
    size_t first = text.find_first_not_of(blanks);
    // For " ab " the first other character is at 1 and the last at 2, so 2 + 1 - 1 = 2 characters
    // are taken. Blank text has no such position and is handled first.
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

// It becomes part of a path.
bool IsValidLevelFileName(const std::string& file)
{
    std::string name = Trimmed(file);
    std::ranges::transform(name, name.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; });
    // A separator could lead to another folder. Only the copy is in small letters, so "A.BYTES" is
    // valid too.
    return name.ends_with(".bytes") && name.find_first_of("/\\") == std::string::npos;
}

const char* FaultIn(const ClassicLevelData& level)
{
    if (!level.levelInfo)
        return "levelInfo";
    // 0 is the default, so this also catches a file that states no id.
    if (level.gridConfig.id <= 0)
        return "valid gridConfig";
    return level.tiles.empty() ? "tiles" : nullptr;
}

} // namespace

std::string FaultIn(const ClassicModeData& data, const std::string& mode, const std::string& path)
{
    const std::pair<const char*, const std::vector<ClassicLevelData>&> pools[] = {
        {"seq", data.seqLevels},
        {"easy", data.easyPoolLevels},
        {"normal", data.normalPoolLevels},
        {"hard", data.hardPoolLevels}};
    size_t count = 0;
    // `i` starts again in each pool and locates the fault, while `count` runs on across the pools.
    // A single level in one of them is enough.
    for (const auto& [pool, levels] : pools)
        for (size_t i = 0; i < levels.size(); ++i, ++count)
            if (const char* missing = FaultIn(levels[i]))
                return Format("Classic level data missing {0}. mode={1}, pool={2}, index={3}, path={4}",
                              missing, mode, pool, i, path);
    return count ? "" : Format("Classic mode data has no playable levels. mode={0}, path={1}", mode, path);
}

// A positive levelCount wins over the ids. With levelCount 0 and the ids 1, 2 and 5 the result is
// 5, which the catalog check then rejects because it finds only 3 ids.
int GetCatalogLevelCount(const LevelCatalogConfig& catalog)
{
    int count = std::max(catalog.levelCount, 0);
    for (const LevelCatalogEntry& entry : catalog.levels)
        if (catalog.levelCount <= 0)
            count = std::max(count, entry.id);
    return count;
}

std::string FaultIn(const LevelCatalogConfig& catalog, const std::string& path)
{
    int count = GetCatalogLevelCount(catalog);
    if (count <= 0)
        return "Journey level catalog has no playable levels: " + path;
    if (catalog.levels.empty())
        return "Journey level catalog missing level entries: " + path;

    constexpr const char* entryFault = "Journey level catalog entry ";
    std::set<int> ids;
    for (const auto& [id, file, hash, size] : catalog.levels)
    {
        if (id < 1 || id > count)
            return entryFault + Format("id invalid. id={0}, levelCount={1}, path={2}", id, count, path);
        if (!ids.insert(id).second)
            return entryFault + Format("id duplicated. id={0}, path={1}", id, path);
        if (!IsValidLevelFileName(file))
            return entryFault + Format("file invalid. id={0}, file={1}, path={2}", id, file, path);
        if (size <= 0)
            return entryFault + Format("size invalid. id={0}, size={1}, path={2}", id, size, path);
        if (Trimmed(hash).empty())
            return entryFault + Format("hash missing. id={0}, path={1}", id, path);
    }
    // The ids are unique and between 1 and `count` here, so an equal number proves that none is
    // missing.
    if (int(ids.size()) != count)
        return entryFault +
               Format("count mismatch. expected={0}, actual={1}, path={2}", count, ids.size(), path);
    return {};
}

std::string FaultIn(const JourneyLevelData& level, const std::string& path)
{
    if (level.gridConfig.id <= 0)
        return "Journey level data missing valid gridConfig. path=" + path;
    auto isClearable = [](const JourneyObstacleData& tile) { return tile.t != int(TileType::Obstacle); };
    // Tiles of special types other than Obstacle count as clearable, so a level may consist of
    // them alone. A level without tiles and obstacles fails as well.
    if (level.tiles.empty() && std::ranges::none_of(level.obstacles, isClearable))
        return "Journey level data missing clearable tiles. path=" + path;
    return {};
}

} // namespace game
