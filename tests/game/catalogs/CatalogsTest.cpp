#include "game/catalogs/Catalogs.h"
#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "engine/host/Log.h"
#include "game/board/ConfigManager.h"
#include "game/catalogs/Gzip.h"
#include "game/catalogs/LevelFiles.h"
#include "game/catalogs/LevelTexts.h"
#include "game/catalogs/LevelValidation.h"
#include "game/catalogs/VersionUtil.h"
#include "game/rules/TileFunc.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "sdk/core/values/Hash.h"
#include <gtest/gtest.h>
#include <numeric>

namespace game
{
namespace
{

using namespace engine;
using ClassicLevelCatalogLogic::EnsureClassicDataAsync;
using JourneyLevelCatalogLogic::EnsureLevelDataAsync;

// Loads the shipped levels, some of which the test overrides with its own files.
class CatalogsTest : public testing::Test
{
protected:
    CatalogsTest()
    {
        Assets::AddFolder("../../assets");
        Assets::AddFolder(_folder.path);
    }

    void Put(const std::string& file, const std::string& content)
    {
        Files::Write(_folder.path + "/Assets/QNGame/Bundles/Configs/" + file, content);
    }

    template <class T> T Get(const Future<T>& later)
    {
        player.Wait(0.1f);
        return later.Result().value_or(nullptr);
    }

    bool Logged(const std::string& text) const { return _log.find(text) != std::string::npos; }

    Player player;
    std::string _log;
    std::shared_ptr<void> _listening =
        Log::AddListener([this](Log::Kind, std::string_view text) { _log += text; });
    TemporaryFolder _folder;
};

TEST_F(CatalogsTest, EachModeHasItsLevels)
{
    auto easy = Get(EnsureClassicDataAsync(ENumGameMode::Easy));
    auto hard = Get(EnsureClassicDataAsync(ENumGameMode::Hard));
    ASSERT_TRUE(easy && hard);
    EXPECT_EQ(easy->seqLevels.at(3).levelInfo->lv, 2); // three for each stage
    EXPECT_EQ(hard->hardPoolLevels.at(0).gridConfig.id, 3);
    EXPECT_EQ(Get(EnsureClassicDataAsync(ENumGameMode::Easy)), easy); // cached
    EXPECT_FALSE(Get(EnsureClassicDataAsync(ENumGameMode::Guide)));
}

TEST_F(CatalogsTest, OneInvalidModeInvalidatesAllThree)
{
    Put("classicharddata.json", R"({"hardPoolLevels": [{"levelInfo": {}, "gridConfig": {"id": 3}}]})");
    EXPECT_FALSE(Get(EnsureClassicDataAsync(ENumGameMode::Easy)));
    EXPECT_TRUE(Logged("Classic level data missing tiles. mode=Hard, pool=hard, index=0, "
                       "path=Assets/QNGame/Bundles/Configs/classicharddata.json"));
    Put("classicharddata.json", R"({"hardPoolLevels": )");
    EXPECT_FALSE(Get(EnsureClassicDataAsync(ENumGameMode::Easy)));
    EXPECT_TRUE(Logged("Classic level data deserialize failed. path="));
}

TEST_F(CatalogsTest, FirstJourneyLevelFollowsTheLast)
{
    auto first = Get(EnsureLevelDataAsync(1));
    ASSERT_TRUE(first);
    EXPECT_EQ(first->levelInfo.name, "Level_1");
    EXPECT_EQ(first->configVersion, "26122402");
    EXPECT_EQ(Get(EnsureLevelDataAsync(121)), first);
    EXPECT_EQ(Get(EnsureLevelDataAsync(-3)), first);
    EXPECT_NE(Get(EnsureLevelDataAsync(120)), first);
}

TEST_F(CatalogsTest, LevelWithAWrongHashCountsAsMissing)
{
    Put("Levels/Level_2.bytes", GzipCompress(R"({"gridConfig": {"id": 1}, "tiles": [{}, {}]})"));
    EXPECT_FALSE(Get(EnsureLevelDataAsync(2)));
    EXPECT_EQ(player.Errors().size(), 1);
    EXPECT_TRUE(Get(EnsureLevelDataAsync(3)));
}

TEST_F(CatalogsTest, VersionComparisonIgnoresTheBuildNumber)
{
    Files::Write(_folder.path + "/Resources/build_info.txt", "1.2.0-7");
    EXPECT_FALSE(VersionUtil::IsCurrentVersionLessThan("1.2.0"));
    EXPECT_TRUE(VersionUtil::IsCurrentVersionLessThan("1.2.1"));
}

TEST_F(CatalogsTest, ADamagedCatalogIsLogged)
{
    std::string whole = GzipCompress(R"({"levelCount": 1})");
    for (const std::string& damaged :
         {whole.substr(0, whole.size() - 9), std::string("no gzip"), GzipCompress("[")})
    {
        Put("Levels/LevelCatalog.bytes", damaged);
        EXPECT_FALSE(Get(EnsureLevelDataAsync(1)));
        EXPECT_EQ(player.Errors().size(), 1);
    }
}

TEST(LevelValidationTest, FindsInvalidCatalogEntries)
{
    LevelCatalogEntry one{1, "Level_1.bytes", "ab", 10}, two{2, " LEVEL_2.BYTES ", "ab", 10};
    auto with = [&](auto change) {
        LevelCatalogEntry entry = two;
        change(entry);
        return LevelCatalogConfig{.levels = {one, entry}};
    };
    const std::pair<LevelCatalogConfig, const char*> cases[] = {
        {{.levels = {one, two}}, ""},
        {{.levelCount = 2, .levels = {two, one}}, ""},
        {{}, "Journey level catalog has no playable levels: P"},
        {{.levelCount = 2}, "Journey level catalog missing level entries: P"},
        {{.levelCount = 5, .levels = {one, two}},
         "Journey level catalog entry count mismatch. expected=5, actual=2, path=P"},
        {with([](auto& entry) { entry.id = 3; }),
         "Journey level catalog entry count mismatch. expected=3, actual=2, path=P"},
        {with([](auto& entry) { entry.id = 0; }),
         "Journey level catalog entry id invalid. id=0, levelCount=1, path=P"},
        {with([](auto& entry) { entry.id = 1; }), "Journey level catalog entry id duplicated. id=1, path=P"},
        {with([](auto& entry) { entry.file = "../2.bytes"; }),
         "Journey level catalog entry file invalid. id=2, file=../2.bytes, path=P"},
        {with([](auto& entry) { entry.file = "2.json"; }),
         "Journey level catalog entry file invalid. id=2, file=2.json, path=P"},
        {with([](auto& entry) { entry.file = "Level_1.bytes"; }), ""},
        {with([](auto& entry) { entry.file = "Level_1.bytes", entry.hash = "cd"; }),
         "Journey level catalog entry file duplicated. id=2, file=Level_1.bytes, path=P"},
        {with([](auto& entry) { entry.size = 0; }),
         "Journey level catalog entry size invalid. id=2, size=0, path=P"},
        {with([](auto& entry) { entry.size = 5'000'000; }),
         "Journey level catalog entry size invalid. id=2, size=5000000, path=P"},
        {with([](auto& entry) { entry.hash = " "; }),
         "Journey level catalog entry hash missing. id=2, path=P"},
    };
    for (const auto& [catalog, fault] : cases)
        EXPECT_EQ(ValidationError(catalog, "P"), fault);
}

TEST(LevelValidationTest, AJourneyLevelHasSomethingToClear)
{
    JourneyLevelData level{.gridConfig = {1}, .levelInfo = {.difficulty = 1}, .obstacles = {{.t = 1}}};
    EXPECT_EQ(ValidationError(level, "P"), "Journey level data missing clearable tiles. path=P");
    level.obstacles.push_back({.st = 1, .t = 3});
    EXPECT_EQ(ValidationError(level, "P"), "");
    EXPECT_EQ(ValidationError(JourneyLevelData{}, "P"), "Journey level data missing levelInfo. path=P");
}

TEST(LevelValidationTest, AJourneyLevelFitsOntoItsGrid)
{
    Player player;
    Assets::AddFolder("../../assets");
    const std::vector<GridConfig>& grids = ConfigManager::Instance().gridConfigs;
    JourneyLevelData level{.levelInfo = {.difficulty = 1}};
    for (int id : {0, int(grids.size())})
    {
        level.gridConfig.id = id;
        EXPECT_EQ(ValidationError(level, "P"), "Journey level data missing valid gridConfig. path=P");
    }
    for (int id = 1; id < int(grids.size()); ++id)
    {
        const int right = grids[size_t(id)].gridWidth - 1, bottom = grids[size_t(id)].gridHeight - 1;
        level = {
            .gridConfig = {id}, .levelInfo = {.difficulty = 1}, .tiles = {{0, 0, 1}, {right, bottom, 1}}};
        EXPECT_EQ(ValidationError(level, "P"), "") << id;
        for (const LevelTile& wrong :
             {LevelTile{right + 1, 0, 1}, {0, bottom + 1, 1}, {-1, 0, 1}, {0, -1, 1}, {0, 0, 0}})
        {
            level.tiles[1] = wrong;
            EXPECT_EQ(ValidationError(level, "P"),
                      "Journey level data has tiles that can't be placed. path=P")
                << id << ": " << wrong.x << " " << wrong.y;
        }
    }
    level = {.gridConfig = {1}, .levelInfo = {.difficulty = 1}, .obstacles = {{.st = 1, .t = 7}}};
    EXPECT_EQ(ValidationError(level, "P"), "Journey level data has tiles that can't be placed. path=P")
        << "this game doesn't know the type";
}

TEST(LevelValidationTest, AJourneyLevelHasAFaceForEachOfItsTiles)
{
    Player player;
    Assets::AddFolder("../../assets");
    JourneyLevelData level{.gridConfig = {1}, .levelInfo = {.difficulty = 1}, .tiles = {{0, 0, 90}}};
    level.obstacles = {{.st = 1, .t = int(TileType::Layered), .p = 2}};
    level.layeredDeck = {1, 2};
    EXPECT_EQ(ValidationError(level, "P"), "");
    for (const std::vector<int>& tooFew : {std::vector{1}, {1, 0}})
    {
        level.layeredDeck = tooFew;
        EXPECT_EQ(ValidationError(level, "P"), "Journey level data missing faces of hidden tiles. path=P");
    }
    level.layeredDeck.clear();
    const int faceCount = int(ConfigManager::Instance().tileStyles.at(0).spriteNames.size());
    for (int face = 1; face < faceCount; ++face)
        level.layeredDeck.push_back(face);
    EXPECT_EQ(ValidationError(level, "P"), "") << "with the 90 there are as many as there are pictures";
    level.layeredDeck.push_back(faceCount);
    EXPECT_EQ(ValidationError(level, "P"), "Journey level data has more faces than there are. path=P");
}

TEST(LevelValidationTest, FileMustMatchItsCatalogEntry)
{
    const std::string md5 = "900150983CD24FB0-D6963F7D28E17F72",
                      sha1 = "a9993e364706816aba3e25717850c26c9cd0d89d";
    const std::pair<LevelCatalogEntry, std::string> cases[] = {
        {{.hash = " " + md5 + " ", .size = 3}, ""},
        {{.hash = sha1}, ""},
        {{.hash = sdk::HashOf("abc", 64)}, ""},
        {{.hash = sha1, .size = 4}, "Journey level file size mismatch. expected=4, actual=3, path=P"},
        {{.hash = " "}, "Journey level file hash missing in catalog: P"},
        {{.hash = "abcd"}, "Unsupported journey level file hash length=4, path=P"},
        {{.hash = sha1.substr(1) + "0"},
         "Journey level file hash mismatch. expected=" + sha1.substr(1) + "0, actual=" + sha1 + ", path=P"}};
    for (const auto& [entry, fault] : cases)
        EXPECT_EQ(ValidationError("abc", entry, "P"), fault);
    EXPECT_EQ(ValidationError("", cases[0].first, "P"), "Journey level file bytes are empty: P");
}

TEST(LevelTextsTest, VersionsCompareAsNumbersIfPossible)
{
    EXPECT_GT(CompareConfigVersion("10", "9"), 0);
    EXPECT_LT(CompareConfigVersion("1.10", "1.9"), 0);
    EXPECT_EQ(CompareConfigVersion("7", "07"), 0);
    EXPECT_LT(CompareConfigVersion("", "1"), 0);
}

TEST(VersionUtilTest, AVersionIsTwoToFourNumbers)
{
    using VersionUtil::CompareVersion;
    Player player;
    EXPECT_TRUE(CompareVersion("1.9", "1.10"));
    EXPECT_TRUE(CompareVersion("1.2", "1.2.0"));
    EXPECT_FALSE(CompareVersion("1.2.3.4", "1.2.3.4"));
    for (const char* nonsense : {"", "2", "1.x", "1..2", "1.2.3.4.5", "1.-2", "9."})
    {
        EXPECT_FALSE(CompareVersion("1.0", nonsense)) << nonsense;
        EXPECT_EQ(player.Errors().size(), 1u) << nonsense;
    }
}

TEST(LevelValidationTest, ModeNeedsValidLevels)
{
    EXPECT_EQ(ValidationError(ClassicModeData{}, "Easy", "P"),
              "Classic mode data has no playable levels. mode=Easy, path=P");
    auto data =
        ParseJsonOrThrow<ClassicModeData>(R"({"seqLevels": [{"gridConfig": {"id": 1}, "tiles": [{}]}]})");
    EXPECT_EQ(ValidationError(*data, "Easy", "P"),
              "Classic level data missing levelInfo. mode=Easy, pool=seq, index=0, path=P");
}

TEST(LevelValidationTest, LevelsCanBeCleared)
{
    struct Case
    {
        std::vector<LevelTile> tiles;
        std::vector<JourneyObstacleData> obstacles;
        std::vector<int> deck;
        const char* fault;
    };
    const int lock = int(TileType::Lock), layered = int(TileType::Layered);
    const std::vector<LevelTile> pair{{0, 0, 1}, {1, 0, 1}};
    const Case cases[] = {{pair, {}, {}, ""},
                          {{{0, 0, 1}, {0, 0, 1}}, {}, {}, "there is no place for the tile at (0, 0)"},
                          {{{0, 0, 1}, {6, 0, 1}}, {}, {}, "there is no place for the tile at (6, 0)"},
                          {{{0, 0, 1}, {1, 0, 1}, {2, 0, 2}}, {}, {}, "a tile has no twin"},
                          {{}, {{0, 0, 1, lock}, {1, 0, 1, lock}}, {}, "there is no first move"},
                          {pair, {{2, 0, 2, layered, 1}}, {2, 3}, ""}, // the 3 never appears
                          {pair, {{2, 0, 2, layered, 1}}, {3, 2}, "a tile has no twin"}};
    for (const auto& [tiles, obstacles, deck, fault] : cases)
    {
        const JourneyLevelData journey{
            .gridConfig = {1}, .tiles = tiles, .obstacles = obstacles, .layeredDeck = deck};
        const ClassicModeData classic{
            .easyPoolLevels = {{.levelInfo = ClassicLevelInfo{"pond"}, .tiles = tiles}}};
        EXPECT_EQ(ClearingError(journey, "P"),
                  *fault ? Format("Journey level can't be cleared: {0}. path=P", fault) : "");
        if (obstacles.empty())
            EXPECT_EQ(
                ClearingError(classic, ENumGameMode::Easy, "P"),
                *fault ? Format("Classic level can't be cleared: {0}. mode=Easy, level=pond, path=P", fault)
                       : "");
    }
}

TEST(LevelValidationTest, AClassicLevelFitsItsMode)
{
    Player player;
    Assets::AddFolder("../../assets");
    for (ENumGameMode mode : {ENumGameMode::Easy, ENumGameMode::Normal, ENumGameMode::Hard})
    {
        const GridConfig& grid = ConfigManager::Instance().GetModeConfig(mode)->gridConfig;
        const int faceCount = std::accumulate(grid.method.begin(), grid.method.end(), 0);
        ClassicLevelData level{.levelInfo = ClassicLevelInfo{}};
        for (int i = 0; i < 2 * faceCount; ++i) // fills the lower rows
            level.tiles.push_back(
                {grid.gridWidth - 1 - i % grid.gridWidth, grid.gridHeight - 1 - i / grid.gridWidth, i / 2});
        EXPECT_EQ(ClearingError(ClassicModeData{.seqLevels = {level}}, mode, "P"), "");
        for (int x : {0, 1})
            level.tiles.push_back({x, 0, faceCount});
        EXPECT_EQ(
            ClearingError(ClassicModeData{.seqLevels = {level}}, mode, "P"),
            Format(
                "Classic level can't be cleared: it has more faces than the mode. mode={0}, level=, path=P",
                mode));
    }
}

} // namespace
} // namespace game
