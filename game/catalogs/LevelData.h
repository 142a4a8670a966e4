#pragma once

#include <optional>
#include <string>
#include <vector>

// The JSON data of level files and of the Journey's level catalog. LevelFiles.h reads them.
namespace game
{

struct LevelGridConfig
{
    int id = 0;

    void Fields(auto& field) { field("id", id); }
};

struct LevelTile
{
    int x = 0, y = 0;
    int st = 0; // face, counted from 1; in Classic only an id: tiles with the same st match

    void Fields(auto& field) { field("x", x), field("y", y), field("st", st); }
};

// ---- Classic

struct ClassicLevelInfo
{
    std::string name;
    int difficulty = 0;
    int lv = 0; // stage number, only in seqLevels

    void Fields(auto& field) { field("name", name), field("difficulty", difficulty), field("lv", lv); }
};

struct ClassicLevelData
{
    std::string version;
    LevelGridConfig gridConfig;
    std::optional<ClassicLevelInfo> levelInfo; // required: a level without it is invalid
    std::vector<LevelTile> tiles;

    void Fields(auto& field)
    {
        field("version", version), field("gridConfig", gridConfig), field("levelInfo", levelInfo);
        field("tiles", tiles);
    }
};

struct ClassicModeData
{
    std::string name, ver;
    int levelCount = 0;
    std::vector<ClassicLevelData> seqLevels, easyPoolLevels, normalPoolLevels, hardPoolLevels;

    void Fields(auto& field)
    {
        field("name", name), field("ver", ver), field("levelCount", levelCount);
        field("seqLevels", seqLevels), field("easyPoolLevels", easyPoolLevels);
        field("normalPoolLevels", normalPoolLevels), field("hardPoolLevels", hardPoolLevels);
    }
};

// ---- Journey

struct JourneyLevelInfo
{
    std::string name;
    int difficulty = 0; // ENumGameMode
    int gift = 0;

    void Fields(auto& field) { field("name", name), field("difficulty", difficulty), field("gift", gift); }
};

// A tile of a special type: not only an Obstacle, but also a Lock or a Link, for example.
struct JourneyObstacleData
{
    int x = 0, y = 0, st = 0;
    int t = 0;       // TileType
    long long p = 0; // Piece::param

    void Fields(auto& field) { field("x", x), field("y", y), field("st", st), field("t", t), field("p", p); }
};

struct JourneyLevelData
{
    std::string version;
    LevelGridConfig gridConfig;
    JourneyLevelInfo levelInfo;
    std::vector<LevelTile> tiles;
    std::vector<JourneyObstacleData> obstacles;
    std::vector<int> layeredDeck; // faces below Layered tiles, counted from 1, in reveal order

    // Where the level was loaded from, for logs and analytics; not part of the file.
    std::string configName, configVersion, configSource;

    void Fields(auto& field)
    {
        field("version", version), field("gridConfig", gridConfig), field("levelInfo", levelInfo);
        field("tiles", tiles), field("obstacles", obstacles), field("layeredDeck", layeredDeck);
    }
};

struct LevelCatalogEntry
{
    int id = 0; // level number, from 1
    std::string file;
    std::string hash;   // hex digest of the file, see sdk::HashOf
    long long size = 0; // in bytes

    void Fields(auto& field)
    {
        field("id", id), field("file", file), field("hash", hash), field("size", size);
    }
};

struct LevelCatalogConfig
{
    std::string catalogVersion;
    std::string miniAppVersion; // minimum version of the game; empty: any
    int levelCount = 0;         // 0: the highest id counts
    std::vector<LevelCatalogEntry> levels;

    void Fields(auto& field)
    {
        field("catalogVersion", catalogVersion), field("miniAppVersion", miniAppVersion);
        field("levelCount", levelCount), field("levels", levels);
    }
};

} // namespace game
