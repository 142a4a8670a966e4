#pragma once

#include <optional>
#include <string>
#include <vector>

// Levels as they stand in their files.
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
    int st = 0; // its face, counted from 1; in Classic only which tiles are alike

    void Fields(auto& field) { field("x", x), field("y", y), field("st", st); }
};

// ---- Classic

struct ClassicLevelInfo
{
    std::string name;
    int difficulty = 0;
    int lv = 0; // the stage of a sequence level

    void Fields(auto& field) { field("name", name), field("difficulty", difficulty), field("lv", lv); }
};

struct ClassicLevelData
{
    std::string version;
    LevelGridConfig gridConfig;
    std::optional<ClassicLevelInfo> levelInfo; // a level without it is refused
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
        field("name", name), field("ver", ver), field("levelCount", levelCount),
            field("seqLevels", seqLevels);
        field("easyPoolLevels", easyPoolLevels), field("normalPoolLevels", normalPoolLevels);
        field("hardPoolLevels", hardPoolLevels);
    }
};

// ---- Journey

struct JourneyLevelInfo
{
    std::string name;
    int difficulty = 0; // an ENumGameMode
    int gift = 0;

    void Fields(auto& field) { field("name", name), field("difficulty", difficulty), field("gift", gift); }
};

struct JourneyObstacleData
{
    int x = 0, y = 0, st = 0;
    int t = 0;       // a TileType
    long long p = 0; // and its parameter, see Piece

    void Fields(auto& field) { field("x", x), field("y", y), field("st", st), field("t", t), field("p", p); }
};

struct JourneyLevelData
{
    std::string version;
    LevelGridConfig gridConfig;
    JourneyLevelInfo levelInfo;
    std::vector<LevelTile> tiles;
    std::vector<JourneyObstacleData> obstacles;
    std::vector<int> layeredDeck; // faces below the stacks, counted from 1, the next one first

    // Where it was found; not in its file.
    std::string configName, configVersion, configSource;

    void Fields(auto& field)
    {
        field("version", version), field("gridConfig", gridConfig), field("levelInfo", levelInfo);
        field("tiles", tiles), field("obstacles", obstacles), field("layeredDeck", layeredDeck);
    }
};

struct LevelCatalogEntry
{
    int id = 0; // the number of the level, from 1
    std::string file;
    std::string hash;   // of the file, see HashOf
    long long size = 0; // in bytes

    void Fields(auto& field)
    {
        field("id", id), field("file", file), field("hash", hash), field("size", size);
    }
};

struct LevelCatalogConfig
{
    std::string catalogVersion;
    std::string miniAppVersion; // the oldest version of the game that can play these levels; empty: any
    int levelCount = 0;         // 0: as many as the highest id tells
    std::vector<LevelCatalogEntry> levels;

    void Fields(auto& field)
    {
        field("catalogVersion", catalogVersion), field("miniAppVersion", miniAppVersion);
        field("levelCount", levelCount), field("levels", levels);
    }
};

} // namespace game
