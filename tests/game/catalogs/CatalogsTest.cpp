/*
 * Checks how level data is found, unpacked, validated and cached, and how versions are compared.
 * The tests with the CatalogsTest fixture load through the asynchronous functions of the catalogs,
 * from the shipped assets and from files that Put writes over them. The others mostly call
 * ValidationError directly with small literals, where an empty text means valid and "P" stands for
 * the path in the message. The messages are compared in full, so changing their wording or the
 * order of the checks shows up here.
 */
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
        // Added after the shipped assets, whose files it has to override.
        Assets::AddFolder(_folder.path);
    }

    // Writes under the same path as the shipped file, since a file overrides only the one with the
    // same name.
    void Put(const std::string& file, const std::string& content)
    {
        Files::Write(_folder.path + "/Assets/QNGame/Bundles/Configs/" + file, content);
    }

    // Gives the load a moment to finish. A missing result and a null one both come back as null,
    // so EXPECT_FALSE accepts either.
    template <class T> T Get(const Future<T>& later)
    {
        player.Wait(0.1f);
        return later.Result().value_or(nullptr);
    }

    // The log is never cleared during a test, so a later check needs a text that hasn't been
    // logged before.
    bool Logged(const std::string& text) const { return _log.find(text) != std::string::npos; }

    Player player;
    std::string _log;
    // Declared after _log and therefore destroyed before it, because the listener writes into that
    // string.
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
    // Compares the pointers: the second call must return the same object, not an equal one.
    EXPECT_EQ(Get(EnsureClassicDataAsync(ENumGameMode::Easy)), easy); // cached
    EXPECT_FALSE(Get(EnsureClassicDataAsync(ENumGameMode::Guide)));
}

TEST_F(CatalogsTest, OneInvalidModeInvalidatesAllThree)
{
    Put("classicharddata.json", R"({"hardPoolLevels": [{"levelInfo": {}, "gridConfig": {"id": 3}}]})");
    // Easy is requested although only the file for Hard is broken, and the message names Hard.
    EXPECT_FALSE(Get(EnsureClassicDataAsync(ENumGameMode::Easy)));
    EXPECT_TRUE(Logged("Classic level data missing tiles. mode=Hard, pool=hard, index=0, "
                       "path=Assets/QNGame/Bundles/Configs/classicharddata.json"));
    // Broken in another way, as JSON that ends too early. The new message shows that a failed load
    // is not cached but tried again.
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
    // There are 120 levels, so 121 is the first again. Numbers below 1 don't count backwards from
    // the end, they also give the first.
    EXPECT_EQ(Get(EnsureLevelDataAsync(121)), first);
    EXPECT_EQ(Get(EnsureLevelDataAsync(-3)), first);
    EXPECT_NE(Get(EnsureLevelDataAsync(120)), first);
}

TEST_F(CatalogsTest, ShippedLevelsAndGridsCanBeEdited)
{
    // The position in this list is the id of the grid, so the empty entry takes up 0 and the
    // levels below use the second one.
    Put("Modes.json", R"({"gridConfigs": [{}, {"gridWidth": 12, "gridHeight": 3}]})");
    auto put = [this](const char* file, const char* tiles) {
        Put(file, GzipCompress(Format(R"({"gridConfig": {"id": 1}, "levelInfo": {"difficulty": 1},
                                          "tiles": [{0}]})",
                                      tiles)));
    };
    // With a width of 12, column 11 is the last one, and the tile at 12 in the next level is
    // outside.
    put("Levels/Level_2.bytes", R"({"x": 11, "st": 1})");
    put("Levels/Level_3.bytes", R"({"x": 12, "st": 1})");
    EXPECT_TRUE(Get(EnsureLevelDataAsync(2)));
    EXPECT_FALSE(Get(EnsureLevelDataAsync(3)));
    EXPECT_EQ(player.Errors().size(), 1);
}

TEST_F(CatalogsTest, VersionComparisonIgnoresTheBuildNumber)
{
    // Without the part after the hyphen this is exactly 1.2.0, which is not less than itself.
    Files::Write(_folder.path + "/Resources/build_info.txt", "1.2.0-7");
    EXPECT_FALSE(VersionUtil::IsCurrentVersionLessThan("1.2.0"));
    EXPECT_TRUE(VersionUtil::IsCurrentVersionLessThan("1.2.1"));
}

TEST_F(CatalogsTest, ADamagedCatalogIsLogged)
{
    std::string whole = GzipCompress(R"({"levelCount": 1})");
    // Three stages can fail: unpacking a file that was cut off, recognizing gzip at all, and
    // parsing what was unpacked. Gzip ends with eight bytes of checksum and length, so cutting
    // nine also damages the compressed data.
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
    // The second name is valid in spite of its spaces and capitals, as the first two cases below
    // show.
    LevelCatalogEntry one{1, "Level_1.bytes", "ab", 10}, two{2, " LEVEL_2.BYTES ", "ab", 10};
    // Changes a copy of the second entry, so the cases don't influence each other.
    auto with = [&](auto change) {
        LevelCatalogEntry entry = two;
        change(entry);
        return LevelCatalogConfig{.levels = {one, entry}};
    };
    // Without a levelCount the highest id takes its place: ids 1 and 3 give expected=3, while 1
    // and 0 give levelCount=1. The order of the entries doesn't matter. Two levels may share a
    // file as long as their hashes are the same, and with different hashes the file counts as
    // duplicated. A hash of only spaces is a missing one.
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

// The index is the grid id, so 0 is only a filler. Grid 1 has 6 by 8 cells, grid 2 has 2 by 3.
const LevelLimits Limits{.grids = {{}, {6, 8}, {2, 3}}, .faceCount = 4};

TEST(LevelValidationTest, AJourneyLevelHasSomethingToClear)
{
    JourneyLevelData level{.gridConfig = {1}, .levelInfo = {.difficulty = 1}, .obstacles = {{.t = 1}}};
    EXPECT_EQ(ValidationError(level, Limits, "P"), "Journey level data missing clearable tiles. path=P");
    // An obstacle can be something to clear too: this one is enough, the first one is not.
    level.obstacles.push_back({.st = 1, .t = 3});
    EXPECT_EQ(ValidationError(level, Limits, "P"), "");
    // Nothing at all is set here, and levelInfo is the first thing to be reported.
    EXPECT_EQ(ValidationError(JourneyLevelData{}, Limits, "P"),
              "Journey level data missing levelInfo. path=P");
}

TEST(LevelValidationTest, AJourneyLevelFitsOntoItsGrid)
{
    const char* const noGrid = "Journey level data missing valid gridConfig. path=P";
    const char* const noPlace = "Journey level data has tiles that can't be placed. path=P";
    // Each case has a grid id and a tile with x, y and st. Grid 0 is the filler and 3 is past the
    // end of the list. In grid 2 the last cell is 1 2, so 2 0 and 0 3 are each one too far. An st
    // of 0 is refused even where the cell is free.
    const std::tuple<int, LevelTile, const char*> cases[] = {
        {0, {0, 0, 1}, noGrid},   {3, {0, 0, 1}, noGrid},   {1, {5, 7, 1}, ""},
        {2, {1, 2, 1}, ""},       {2, {2, 0, 1}, noPlace},  {2, {0, 3, 1}, noPlace},
        {1, {-1, 0, 1}, noPlace}, {1, {0, -1, 1}, noPlace}, {1, {0, 0, 0}, noPlace}};
    for (const auto& [grid, tile, fault] : cases)
        EXPECT_EQ(ValidationError(
                      JourneyLevelData{.gridConfig = {grid}, .levelInfo = {.difficulty = 1}, .tiles = {tile}},
                      Limits, "P"),
                  fault)
            << grid << ": " << tile.x << " " << tile.y << " " << tile.st;
    // A type that doesn't exist gets the same message as a cell outside the grid.
    const JourneyLevelData unknownType{
        .gridConfig = {1}, .levelInfo = {.difficulty = 1}, .obstacles = {{.st = 1, .t = 7}}};
    EXPECT_EQ(ValidationError(unknownType, Limits, "P"), noPlace);
}

TEST(LevelValidationTest, AJourneyLevelHasAFaceForEachOfItsTiles)
{
    JourneyLevelData level{.gridConfig = {1}, .levelInfo = {.difficulty = 1}, .tiles = {{0, 0, 90}}};
    // With p = 2 this tile hides two others, so the deck needs at least two faces.
    level.obstacles = {{.st = 1, .t = int(TileType::Layered), .p = 2}};
    // A 0 in the deck is no face, so 1 and 0 are too few. The limit of four applies to the
    // different faces of the whole level: 1, 2, 3 and 90 just fit, and a 4 would be the fifth. A
    // deck longer than needed is allowed.
    const std::pair<std::vector<int>, const char*> cases[] = {
        {{1, 2}, ""},
        {{1}, "Journey level data missing faces of hidden tiles. path=P"},
        {{1, 0}, "Journey level data missing faces of hidden tiles. path=P"},
        {{1, 2, 3}, ""}, // four faces, with the 90
        {{1, 2, 3, 4}, "Journey level data has more faces than there are. path=P"}};
    for (const auto& [deck, fault] : cases)
    {
        level.layeredDeck = deck;
        EXPECT_EQ(ValidationError(level, Limits, "P"), fault) << deck.size();
    }
}

TEST(LevelValidationTest, LimitsAreThoseOfTheBoards)
{
    Player player;
    Assets::AddFolder("../../assets");
    const ConfigManager& configs = ConfigManager::Instance();
    const LevelLimits limits = ReadLevelLimits();
    // Has to stop the test if it fails, because the loop uses the same index for both lists.
    ASSERT_EQ(limits.grids.size(), configs.gridConfigs.size());
    // Starts at 1, as grid ids do.
    for (size_t id = 1; id < limits.grids.size(); ++id)
    {
        EXPECT_EQ(limits.grids[id].width, configs.gridConfigs[id].gridWidth) << id;
        EXPECT_EQ(limits.grids[id].height, configs.gridConfigs[id].gridHeight) << id;
    }
    EXPECT_EQ(limits.faceCount, configs.CurrentTileStyle().spriteNames.size());
}

TEST(LevelValidationTest, FileMustMatchItsCatalogEntry)
{
    // Both are hashes of "abc", the content used in all the cases. The first has capitals and a
    // hyphen, which the comparison has to ignore, like the spaces around it in the first case.
    const std::string md5 = "900150983CD24FB0-D6963F7D28E17F72",
                      sha1 = "a9993e364706816aba3e25717850c26c9cd0d89d";
    // The length of the hash decides how it is checked, so one with four characters is
    // unsupported. The size is compared only if the entry has one. The last case drops a digit and
    // appends another, which keeps the length at 40, so the hashes really are compared.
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
    // Empty content is reported as such, although the size of 3 doesn't match either.
    EXPECT_EQ(ValidationError("", cases[0].first, "P"), "Journey level file bytes are empty: P");
}

TEST(LevelTextsTest, VersionsCompareAsNumbersIfPossible)
{
    EXPECT_GT(CompareConfigVersion("10", "9"), 0);
    // The opposite of what CompareVersion says about these two below, so neither function can
    // replace the other.
    EXPECT_LT(CompareConfigVersion("1.10", "1.9"), 0);
    EXPECT_EQ(CompareConfigVersion("7", "07"), 0);
    EXPECT_LT(CompareConfigVersion("", "1"), 0);
}

TEST(VersionUtilTest, AVersionIsTwoToFourNumbers)
{
    using VersionUtil::CompareVersion;
    Player player;
    EXPECT_TRUE(CompareVersion("1.9", "1.10"));
    // A missing part counts as less than 0, so these two are not equal.
    EXPECT_TRUE(CompareVersion("1.2", "1.2.0"));
    EXPECT_FALSE(CompareVersion("1.2.3.4", "1.2.3.4"));
    // Some of these, like "2" and "9.", would be greater than 1.0 if they were read leniently. The
    // result is false because they are refused, each with one error.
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
    // Parsed from JSON so that levelInfo is really absent. The list of tiles has an entry, which
    // rules out the message about missing tiles.
    auto data =
        ParseJsonOrThrow<ClassicModeData>(R"({"seqLevels": [{"gridConfig": {"id": 1}, "tiles": [{}]}]})");
    EXPECT_EQ(ValidationError(*data, "Easy", "P"),
              "Classic level data missing levelInfo. mode=Easy, pool=seq, index=0, path=P");
}

} // namespace
} // namespace game
