/*
 * Decides whether parsed level data can be used by the game. The overloads of ValidationError
 * check classic data, the Journey catalog, a single Journey level, and the raw bytes of a file
 * against its catalog entry. Each stops at the first fault and returns its message, so later
 * checks may rely on what earlier ones have established. Journey levels are measured against
 * LevelLimits, which ReadLevelLimits collects from the game's config assets beforehand and which
 * the checks only read.
 */
#include "game/catalogs/LevelValidation.h"

#include "engine/assets/Assets.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "framework/core/UsingEngine.h"
#include "game/catalogs/LevelTexts.h"
#include "game/rules/TileFunc.h"
#include "sdk/core/values/Hash.h"
#include "sdk/core/values/KivoValue.h"
#include <algorithm>
#include <map>
#include <ranges>
#include <set>

namespace game
{

using engine::Format;
using sdk::KivoValue;

namespace
{

bool IsValidLevelFileName(const std::string& file)
{
    // The name is checked in its trimmed form, the same form under which the catalog check
    // compares files. "A.BYTES" passes, "a/b.bytes" doesn't.
    std::string name = Trim(file);
    return IsSafeFileName(name) && ToLowerAscii(name).ends_with(".bytes");
}

// Whether the level needs more different faces than the tile style has.
bool HasTooManyFaces(const JourneyLevelData& level, size_t faceCount)
{
    // The set counts each face once, wherever it occurs. A deck of 2, 3 and tiles with the faces
    // 0, 2, 5 need three faces: 2, 3 and 5.
    std::set<int> faces(level.layeredDeck.begin(), level.layeredDeck.end());
    for (const LevelTile& tile : level.tiles)
        faces.insert(tile.st);
    for (const JourneyObstacleData& tile : level.obstacles)
        faces.insert(tile.st);
    faces.erase(0); // 0: the tile has no face
    return faces.size() > faceCount;
}

// Each layered tile hides `p` further faces, which come from the common layeredDeck. Two such
// tiles with p = 3 and p = 2 need at least five entries there; a deck of four is a fault, and so
// is any entry below 1. A longer deck is accepted.
bool LacksHiddenFaces(const JourneyLevelData& level)
{
    long long hidden = 0;
    for (const JourneyObstacleData& tile : level.obstacles)
        if (tile.t == int(TileType::Layered))
            hidden += std::clamp(tile.p, 0LL, 1000LL); // Board::Add has the same limit
    return hidden > (long long)level.layeredDeck.size() ||
           std::ranges::any_of(level.layeredDeck, [](int face) { return face < 1; });
}

// Whether the game knows this type of tile and has a cell for it. Only an obstacle may lack a face.
bool CanBePlaced(const JourneyObstacleData& tile, const LevelLimits::Grid& grid)
{
    // A face of 0 is accepted only for TileType::Obstacle.
    const bool hasFace = tile.st > 0 || tile.t == int(TileType::Obstacle);
    return IsKnown(TileType(tile.t)) && hasFace && tile.x >= 0 && tile.x < grid.width && tile.y >= 0 &&
           tile.y < grid.height;
}

bool CanBeDealt(const JourneyLevelData& level, const LevelLimits::Grid& grid)
{
    // Plain tiles are converted to obstacles with only position and face set, so that both lists
    // go through the same test.
    return std::ranges::all_of(
               level.tiles,
               [&](const LevelTile& tile) { return CanBePlaced({tile.x, tile.y, tile.st}, grid); }) &&
           std::ranges::all_of(level.obstacles, [&](const auto& tile) { return CanBePlaced(tile, grid); });
}

// Returns the name of the missing part, or nullptr if the level is complete. Code that picks a
// classic level reads levelInfo without a check of its own, so a level without it must be stopped
// here.
const char* ValidationError(const ClassicLevelData& level)
{
    if (!level.levelInfo)
        return "levelInfo";
    if (level.gridConfig.id <= 0)
        return "valid gridConfig";
    return level.tiles.empty() ? "tiles" : nullptr;
}

// ConfigManager has the same values, but only for the main thread and for game/board/ and above.
KivoValue ReadConfig(const char* name)
{
    KivoValue config;
    FromJson(Assets::Bytes(Format("Assets/QNGame/Bundles/Configs/{0}.json", name)), config);
    return config;
}

} // namespace

LevelLimits ReadLevelLimits()
{
    const KivoValue modes = ReadConfig("Modes"), styles = ReadConfig("TileStyles");
    LevelLimits limits;
    // The position in the config becomes the index that gridConfig.id refers to. Skipping an entry
    // here would shift all later grids.
    for (const KivoValue& grid : modes["gridConfigs"].Items())
        limits.grids.push_back({int(grid["gridWidth"].ToInt()), int(grid["gridHeight"].ToInt())});
    for (const KivoValue& style : styles["tileStyles"].Items() | std::views::take(1)) // players see no other
        for (const KivoValue& group : style["spriteGroups"].Items())
            limits.faceCount += group["spriteNames"].Items().size();
    return limits;
}

std::string ValidationError(const ClassicModeData& data, const std::string& mode, const std::string& path)
{
    // The names appear in the log message, to locate the faulty level together with its index.
    const std::pair<const char*, const std::vector<ClassicLevelData>&> pools[] = {
        {"seq", data.seqLevels},
        {"easy", data.easyPoolLevels},
        {"normal", data.normalPoolLevels},
        {"hard", data.hardPoolLevels}};
    size_t count = 0;
    // `i` restarts in each pool, while `count` runs on through all of them. Single pools may be
    // empty; only data without a level in any pool is a fault.
    for (const auto& [pool, levels] : pools)
        for (size_t i = 0; i < levels.size(); ++i, ++count)
            if (const char* missing = ValidationError(levels[i]))
                return Format("Classic level data missing {0}. mode={1}, pool={2}, index={3}, path={4}",
                              missing, mode, pool, i, path);
    return count ? "" : Format("Classic mode data has no playable levels. mode={0}, path={1}", mode, path);
}

int GetCatalogLevelCount(const LevelCatalogConfig& catalog)
{
    // A positive levelCount is taken as it stands. Otherwise the highest id counts: with
    // levelCount 0 and the ids 1, 2 and 5, the result is 5.
    int count = std::max(catalog.levelCount, 0);
    for (const LevelCatalogEntry& entry : catalog.levels)
        if (catalog.levelCount <= 0)
            count = std::max(count, entry.id);
    return count;
}

std::string ValidationError(const LevelCatalogConfig& catalog, const std::string& path)
{
    int count = GetCatalogLevelCount(catalog);
    if (count <= 0)
        return "Journey level catalog has no playable levels: " + path;
    if (catalog.levels.empty())
        return "Journey level catalog missing level entries: " + path;

    constexpr const char* entryFault = "Journey level catalog entry ";
    std::set<int> ids;
    std::map<std::string, std::string> hashes; // by file
    for (const auto& [id, file, hash, size] : catalog.levels)
    {
        // This range, the rejection of duplicates below and the comparison after the loop together
        // prove that each id from 1 to `count` occurs exactly once.
        if (id < 1 || id > count)
            return entryFault + Format("id invalid. id={0}, levelCount={1}, path={2}", id, count, path);
        if (!ids.insert(id).second)
            return entryFault + Format("id duplicated. id={0}, path={1}", id, path);
        if (!IsValidLevelFileName(file))
            return entryFault + Format("file invalid. id={0}, file={1}, path={2}", id, file, path);
        // The size is mandatory here, although the check of a single file tolerates an entry
        // without one.
        if (size <= 0 || size > MaxLevelFileBytes)
            return entryFault + Format("size invalid. id={0}, size={1}, path={2}", id, size, path);
        if (Trim(hash).empty())
            return entryFault + Format("hash missing. id={0}, path={1}", id, path);
        // Normalized first, so that entries which share a file don't conflict merely because their
        // hashes differ in case or dashes.
        const std::string digest = NormalizeHash(hash);
        // Entries may share a file, but not with different hashes: one of them could never be valid.
        if (hashes.emplace(Trim(file), digest).first->second != digest)
            return entryFault + Format("file duplicated. id={0}, file={1}, path={2}", id, file, path);
    }
    // Finds gaps. With levelCount 3 and the ids 1 and 3, each entry is valid, but only two of the
    // three levels exist.
    if (int(ids.size()) != count)
        return entryFault +
               Format("count mismatch. expected={0}, actual={1}, path={2}", count, ids.size(), path);
    return {};
}

std::string ValidationError(const JourneyLevelData& level, const LevelLimits& limits, const std::string& path)
{
    if (level.levelInfo.difficulty <= 0) // a game can't start without it
        return "Journey level data missing levelInfo. path=" + path;
    // Index 0 is unused, so an id of 0 is as invalid as one past the end. This has to come before
    // CanBeDealt, which is given the grid at this index.
    if (level.gridConfig.id <= 0 || level.gridConfig.id >= int(limits.grids.size()))
        return "Journey level data missing valid gridConfig. path=" + path;
    auto isClearable = [](const JourneyObstacleData& tile) { return tile.t != int(TileType::Obstacle); };
    // A level may consist of special tiles alone, but not of obstacles alone, as nothing in it
    // could be cleared.
    if (level.tiles.empty() && std::ranges::none_of(level.obstacles, isClearable))
        return "Journey level data missing clearable tiles. path=" + path;
    if (!CanBeDealt(level, limits.grids[size_t(level.gridConfig.id)]))
        return "Journey level data has tiles that can't be placed. path=" + path;
    // With one of the next two faults, the level could be played, but its saved board not restored.
    if (HasTooManyFaces(level, limits.faceCount))
        return "Journey level data has more faces than there are. path=" + path;
    if (LacksHiddenFaces(level))
        return "Journey level data missing faces of hidden tiles. path=" + path;
    return {};
}

std::string NormalizeHash(const std::string& hash)
{
    // "AB-CD " becomes "abcd". The number of digits left matters too, because it selects the hash
    // algorithm.
    std::string digits = ToLowerAscii(Trim(hash));
    std::erase(digits, '-');
    return digits;
}

std::string ValidationError(const std::string& file, const LevelCatalogEntry& entry, const std::string& path)
{
    if (file.empty())
        return "Journey level file bytes are empty: " + path;
    // A size of 0 or less in the entry means that it is unknown, and only the hash decides.
    if (entry.size > 0 && entry.size != (long long)file.size())
        return Format("Journey level file size mismatch. expected={0}, actual={1}, path={2}", entry.size,
                      file.size(), path);
    const std::string expected = NormalizeHash(entry.hash);
    if (expected.empty())
        return "Journey level file hash missing in catalog: " + path;
    // The catalog doesn't name the algorithm; it follows from the length of the expected hash. An
    // empty result means that no algorithm fits this length.
    const std::string actual = sdk::HashOf(file, expected.size());
    if (actual.empty())
        return Format("Unsupported journey level file hash length={0}, path={1}", expected.size(), path);
    if (actual != expected)
        return Format("Journey level file hash mismatch. expected={0}, actual={1}, path={2}", expected,
                      actual, path);
    return {};
}

} // namespace game
