/*
 * Tests how new levels reach a running game, for the journey and the classic modes. A test puts
 * files on a local web server, names their version with Announce and lets the download run in
 * player.Wait; then it checks the current version, the levels, the cache folder, the log or the
 * requests that the server saw. An update takes effect as a whole: until its files are complete
 * and valid, the current levels stay in use. The files are put on the server before the
 * announcement, since the event starts the refresh.
 */
#include "ContentServer.h"
#include "GamePlayer.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/host/Log.h"
#include "framework/App.h"
#include "framework/events/EventKit.h"
#include "game/board/GameManager.h"
#include "game/catalogs/Catalogs.h"
#include "game/catalogs/LevelData.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/RemoteConfigManager.h"
#include "sdk/core/values/Hash.h"
#include <gtest/gtest.h>

namespace game
{
namespace
{

using JourneyLevelCatalogLogic::CurrentConfigVersion;
using JourneyLevelCatalogLogic::CurrentLevelCount;
using JourneyLevelCatalogLogic::Level;

class RefreshTest : public testing::Test
{
protected:
    ContentServer server;
    GamePlayer player;
    const std::string cache = ThisDevice().dataFolder + "/QNGame/";

    // Sets the level versions in the remote configuration.
    void Announce(const std::string& journey, const std::string& classic = "")
    {
        // The journey prefix ends in two slashes and the classic one in none.
        // OnlyChangedFilesAreDownloaded expects paths with a single slash, so the extra ones have
        // to go.
        RemoteConfigManager::Instance().level = RemoteLevelConfig{.prefix = server.Url() + "//",
                                                                  .cfg_ver = journey,
                                                                  .classic_prefix = server.Url(),
                                                                  .classic_cfg_ver = classic};
        App::Event->DispatchEvent(EventDefines::OnRemoteConfigFetched);
    }

    // Null stands for a level that failed as well as for one that didn't arrive within 0.2
    // seconds.
    Level Get(int number)
    {
        auto level = JourneyLevelCatalogLogic::EnsureLevelDataAsync(number);
        player.Wait(0.2f);
        return level.Result().value_or(nullptr);
    }

    bool Logged(const std::string& text)
    {
        std::lock_guard lock(_mutex);
        return std::ranges::any_of(_log, [&](const auto& line) { return line.find(text) != line.npos; });
    }
    void ForgetLog()
    {
        std::lock_guard lock(_mutex);
        _log.clear();
    }

    RefreshTest()
    {
        player.Wait(0.5f);
        JourneyLevelCatalogLogic::InitAsync();
        player.Wait(0.1f);
    }

private:
    std::mutex _mutex;
    std::vector<std::string> _log;
    // Declared last so that it is destroyed first, because the listener uses the lock and the
    // list. The lock lets text be logged on another thread while a test searches the list.
    std::shared_ptr<void> _listening = Log::AddListener([this](Log::Kind, std::string_view text) {
        std::lock_guard lock(_mutex);
        _log.emplace_back(text);
    });
};

const std::string Newer = "90000000", Newest = "90000001"; // than the shipped version

TEST_F(RefreshTest, NewerLevelsAreDownloadedAndKept)
{
    const Level old = Get(1);
    ASSERT_TRUE(old);
    const std::string shippedVersion = CurrentConfigVersion();
    server.Publish(Newer, {"pond", "reed", ""});
    // The blanks around the version must be removed before it is used: the current version has
    // none afterwards.
    Announce(" " + Newer + " ");
    EXPECT_EQ(CurrentConfigVersion(), shippedVersion) << "until all of them are here";
    player.Wait(1);
    EXPECT_EQ(CurrentConfigVersion(), Newer);
    EXPECT_EQ(CurrentLevelCount(), 3);
    EXPECT_EQ(Get(2)->levelInfo.name, "reed");
    EXPECT_EQ(Get(2)->configSource, "cache");
    // With three levels the numbers start over after 3, so level 6 is the third one again. Its
    // name was published empty.
    EXPECT_EQ(Get(6)->levelInfo.name, "L 3") << "a level without a name has that of its file";
    EXPECT_TRUE(Logged("level_update: item_name=" + Newer + ", item_category=3, state=next, mode=journey"));

    const std::string manifest = Files::Read(cache + "LevelConfigs/active_manifest.json").value_or("");
    EXPECT_TRUE(manifest.starts_with(
        R"({"cfg_ver":"90000000","state":"active","catalogVersion":"90000000","levelCount":3,)"
        R"("catalogFile":"LevelCatalog.bytes","catalogHash":")"))
        << manifest;
    EXPECT_NE(manifest.find(R"(","downloadedCount":3,"completed":true,"updatedAtUtc":"20)"), manifest.npos);
    EXPECT_TRUE(manifest.ends_with("0000Z\"}")) << manifest;
    EXPECT_FALSE(Files::Exists(cache + "LevelConfigs/pending_manifest.json"));

    server.TakeRequests();
    player.Restart();
    player.Wait(0.5f);
    Announce(Newer);
    EXPECT_EQ(Get(1)->levelInfo.name, "pond");
    // After the restart the same version is announced again, and the files kept on disk must do
    // without a single request.
    EXPECT_TRUE(server.TakeRequests().empty());
}

TEST_F(RefreshTest, UpdateKeepsTheCurrentBoard)
{
    GameLogic::Instance().CreateJourneyGame();
    player.Wait(5);
    ASSERT_TRUE(GameManager::Instance);
    const GridSaveData board = GameManager::Instance->board.Save();
    server.Publish(Newer, {"pond"});
    Announce(Newer);
    player.Wait(1);
    EXPECT_EQ(CurrentConfigVersion(), Newer);
    ASSERT_TRUE(GameManager::Instance);
    // The running game keeps its old tiles, while Get already returns the level of the new
    // version.
    EXPECT_EQ(GameManager::Instance->board.Save().tiles, board.tiles);
    EXPECT_TRUE(GameLogic::Instance().IsGameActive);
    EXPECT_EQ(Get(1)->levelInfo.name, "pond");
}

TEST_F(RefreshTest, OnlyChangedFilesAreDownloaded)
{
    server.Publish(Newer, {"pond", "reed", "moss"});
    Announce(Newer);
    player.Wait(1);
    server.TakeRequests();
    server.Publish(Newest, {"moss", "pond", "fern"});
    Announce(Newest);
    player.Wait(1);
    EXPECT_EQ(CurrentConfigVersion(), Newest);
    EXPECT_EQ(Get(1)->levelInfo.name, "moss");
    // Files are recognized by their contents, not their names: moss was level 3 and is now level
    // 1, pond moved from 1 to 2, so neither is loaded again. Just fern, the new level 3, is
    // requested, with the blank in its name written as %20.
    EXPECT_EQ(server.TakeRequests(),
              (std::vector{"/" + Newest + "/LevelCatalog.bytes", "/" + Newest + "/L%203.bytes"}));

    const std::string other = "90000002"; // the same files, with another kind of hash
    LevelCatalogConfig catalog = server.Publish(other, {"moss", "pond", "fern"});
    // The files are those of Newest, but their hashes are written differently. Comparing the text
    // of the two catalogs would find no match, so the stored contents have to be hashed in the
    // kind that the entry uses.
    for (LevelCatalogEntry& entry : catalog.levels)
        entry.hash = sdk::HashOf(*Files::Read(cache + "LevelConfigs/" + Newest + "/" + entry.file), 32);
    server.PutCatalog(other, catalog);
    Announce(other);
    player.Wait(1);
    EXPECT_EQ(CurrentConfigVersion(), other);
    EXPECT_EQ(server.TakeRequests(), std::vector{"/" + other + "/LevelCatalog.bytes"});
}

TEST_F(RefreshTest, FailedDownloadsKeepTheCurrentLevels)
{
    const std::string shippedVersion = CurrentConfigVersion();
    const std::string catalogFile = "/" + Newer + "/LevelCatalog.bytes",
                      levelFile = "/" + Newer + "/L%202.bytes";
    const std::string whole = WebServer::Page(std::string(5000, 'a'));
    const std::string tooMuch = WebServer::Page(std::string(3 << 20, 'a'));
    const std::string toThisMachine = WebServer::Page(
        "", "302 Found", "Location: file://" + ThisDevice().dataFolder + "/remote_config.json\r\n");
    // Each case names the file that fails, the raw answer and a part of the expected message. An
    // empty answer has no status line, hence code=0. The page cut to 300 characters is shorter
    // than its header promises, and 3 << 20 is 3 MiB, more than the game accepts. The redirect
    // leads to a file on the device, which must not be read as a catalog.
    const std::tuple<std::string, std::string, const char*> cases[] = {
        {catalogFile, WebServer::Page("", "500 Oops"), "code=500, error=the server answered 500"},
        {catalogFile, "", "code=0, error="},
        {catalogFile, whole.substr(0, 300), "error=Transferred a partial file"},
        {catalogFile, whole, "Journey level catalog deserialize failed at"},
        {catalogFile, tooMuch, "error=the answer is too long"},
        {catalogFile, toThisMachine, "error=Unsupported protocol"},
        {catalogFile, WebServer::Page(""), "Download journey level config is empty."},
        {levelFile, WebServer::Page("", "404 Not Found"),
         "retry exhausted. version=90000000, file=L 2.bytes"},
        {levelFile, WebServer::Page(std::string(50, 'a')), "Journey level file size mismatch."},
        {levelFile, tooMuch, "error=the answer is too long"}};
    for (const auto& [path, answer, why] : cases)
    {
        // The order matters: the log is emptied so that an older message can't count, and Publish
        // restores the good files before Put spoils one of them.
        ForgetLog();
        server.Publish(Newer, {"pond", "reed"});
        server.Put(path, answer);
        Announce(Newer);
        player.Wait(4);
        EXPECT_TRUE(Logged(why)) << why;
        EXPECT_TRUE(Logged("Remote journey level catalog refresh finished without activation.")) << why;
        EXPECT_EQ(CurrentConfigVersion(), shippedVersion) << why;
        EXPECT_TRUE(Get(2)) << why;
        player.Errors();
    }
}

TEST_F(RefreshTest, FailedRequestsAreRetried)
{
    server.Publish(Newer, {"pond", "reed"});
    // Just the first tries see this answer. The good file is back after half a second, and the
    // refresh that is already running has to pick it up, because nothing announces the version
    // again.
    server.Put("/" + Newer + "/L%202.bytes", WebServer::Page("busy", "503 Service Unavailable"));
    Announce(Newer);
    player.Wait(0.5f);
    server.Publish(Newer, {"pond", "reed"});
    player.Wait(3);
    EXPECT_EQ(CurrentConfigVersion(), Newer);
}

// Some servers announce maintenance with a web page in place of each file.
TEST_F(RefreshTest, AWebPageIsNoInvalidCatalog)
{
    server.Put("/" + Newer + "/LevelCatalog.bytes", WebServer::Page("<html>back soon</html>"));
    Announce(Newer);
    player.Wait(1);
    // One error is reported, but the version isn't given up: the next InitAsync asks for it again.
    EXPECT_EQ(player.Errors().size(), 1u);
    server.Publish(Newer, {"pond"});
    JourneyLevelCatalogLogic::InitAsync(); // checks for updates
    player.Wait(1);
    EXPECT_EQ(CurrentConfigVersion(), Newer);
}

TEST_F(RefreshTest, InvalidCatalogIsRejected)
{
    const LevelCatalogConfig good = server.Publish(Newer, {"pond"});
    // Changes one thing in a copy of the valid catalog, so that the refusal can have no other
    // cause. Nothing may be left in the cache under that version.
    auto refused = [&](const char* why, auto change) {
        LevelCatalogConfig catalog = good;
        change(catalog);
        server.PutCatalog(Newer, catalog);
        Announce(Newer);
        player.Wait(1);
        EXPECT_TRUE(Logged(why)) << why;
        EXPECT_FALSE(Files::Exists(cache + "LevelConfigs/" + Newer)) << why;
    };
    refused("entry file invalid. id=1, file=../../L.bytes",
            [](LevelCatalogConfig& catalog) { catalog.levels[0].file = "../../L.bytes"; });
    // The line break is logged as a blank. Otherwise a file name could add a line to the log that
    // looks like an entry of its own.
    refused("entry file invalid. id=1, file=a E fake.bytes",
            [](LevelCatalogConfig& catalog) { catalog.levels[0].file = "a\nE fake.bytes"; });
    refused("version mismatch. expected=90000000, catalog=7",
            [](LevelCatalogConfig& catalog) { catalog.catalogVersion = "7"; });
    refused("requires newer app version. miniAppVersion=99.0",
            [](LevelCatalogConfig& catalog) { catalog.miniAppVersion = "99.0"; });
    server.TakeRequests();
    // The version becomes a part of the address and the name of a folder in the cache, so names
    // that lead elsewhere must not cause a request. The last one is the name of the manifest,
    // which lies in the same folder.
    for (const char* version : {"..", "a/b", "z/../../evil", " ", "90\\1", "active_manifest.json"})
    {
        Announce(version);
        player.Wait(0.3f);
    }
    EXPECT_TRUE(server.TakeRequests().empty());
    EXPECT_TRUE(Logged("Remote journey level catalog unavailable. status=version_empty, remoteVersion=none"));
}

TEST_F(RefreshTest, InvalidLevelIsRejected)
{
    LevelCatalogConfig catalog = server.Publish(Newer, {"pond"});
    // The file arrives complete, but its level names grid 99 and is refused. That counts as a
    // failed download, so it is retried until the tries are used up.
    server.AddLevel(catalog, {.gridConfig = {99}, .levelInfo = {.difficulty = 1}, .tiles = {{0, 0, 1}}});
    server.PutCatalog(Newer, catalog);
    Announce(Newer);
    player.Wait(4);
    EXPECT_NE(CurrentConfigVersion(), Newer);
    EXPECT_TRUE(Logged("retry exhausted. version=90000000, file=L 2.bytes"));

    server.TakeRequests();
    // Asking for a level takes it from the current version and doesn't start the refused download
    // again; another announcement does.
    EXPECT_TRUE(Get(2));
    player.Wait(4);
    EXPECT_TRUE(server.TakeRequests().empty()) << "until the next start";
    Announce(Newer);
    player.Wait(1);
    EXPECT_FALSE(server.TakeRequests().empty());
}

TEST_F(RefreshTest, LevelThatCantBeClearedIsReplaced)
{
    // In the first list no tile has a partner; in the second, the pair of ones can go but the 2 is
    // left over. Such levels pass the checks of the download, so their version becomes current.
    // They are replaced when a game starts, with one error for each.
    const std::vector<LevelTile> noMove{{0, 0, 1}, {1, 0, 2}}, unpaired{{0, 0, 1}, {1, 0, 1}, {2, 0, 2}};
    for (const auto& [version, tiles] : {std::pair(Newer, noMove), {Newest, unpaired}})
    {
        LevelCatalogConfig catalog{.catalogVersion = version};
        server.AddLevel(catalog, {.gridConfig = {1}, .levelInfo = {.difficulty = 1}, .tiles = tiles});
        server.PutCatalog(version, catalog);
        Announce(version);
        player.Wait(1);
        EXPECT_EQ(CurrentConfigVersion(), version);
        GameLogic::Instance().CreateJourneyGame();
        player.Wait(5);
        ASSERT_TRUE(GameManager::Instance);
        EXPECT_GT(GameManager::Instance->board.CheckLeftCount(), 0);
        EXPECT_FALSE(GameManager::Instance->board.HasUnpairedTile());
        // Reading the errors also empties them, so the second round counts one again.
        EXPECT_EQ(player.Errors().size(), 1u);
        GameLogic::Instance().EndGame(EEndPath::Fail);
    }
}

TEST_F(RefreshTest, NothingIsDownloadedWithoutFreeSpace)
{
    // The real folder is put back before the second announcement, which must succeed: a download
    // skipped for lack of room is tried again.
    const std::string folder = std::exchange(ThisDevice().dataFolder, "/proc"); // has no free space
    server.Publish(Newer, {"pond"});
    Announce(Newer);
    player.Wait(1);
    EXPECT_TRUE(server.TakeRequests().empty());
    EXPECT_TRUE(Logged("Skip pending journey level catalog download: no room to store it."));
    ThisDevice().dataFolder = folder;
    Announce(Newer);
    player.Wait(1);
    EXPECT_EQ(CurrentConfigVersion(), Newer);
}

TEST_F(RefreshTest, CatalogWithoutAVersionIsDownloadedOnce)
{
    LevelCatalogConfig catalog = server.Publish(Newer, {"pond"});
    catalog.catalogVersion.clear();
    catalog.levels[0].hash = "  " + catalog.levels[0].hash;
    // The two blanks in front count too, so the dash follows the eighth digit of the hash. Blanks,
    // dashes and capitals must not matter when the file is compared with it.
    catalog.levels[0].hash.insert(10, "-");
    std::ranges::transform(catalog.levels[0].hash, catalog.levels[0].hash.begin(), toupper);
    server.PutCatalog(Newer, catalog);
    Announce(Newer);
    player.Wait(1);
    EXPECT_EQ(CurrentConfigVersion(), Newer);
    server.TakeRequests();
    EXPECT_EQ(Get(1)->levelInfo.name, "pond");
    EXPECT_TRUE(server.TakeRequests().empty());
}

TEST_F(RefreshTest, InterruptedUpdateLeavesAValidVersion)
{
    const std::string shippedVersion = CurrentConfigVersion();
    server.Publish(Newer, {"pond", "reed", "moss"});
    int restarts = 0;
    // Each round starts without a cache and is cut off a sixtieth of a second later than the one
    // before: round 0 at once, round 30 after half a second. The restarts thus hit the update at
    // different steps, and each must leave either the shipped version or the whole new one.
    for (; CurrentConfigVersion() != Newer && restarts < 100; ++restarts)
    {
        Files::Remove(cache);
        Announce(Newer);
        player.Wait(float(restarts) / 60);
        player.Restart();
        player.Wait(0.5f);
        JourneyLevelCatalogLogic::InitAsync();
        player.Wait(0.1f);
        const std::string version = CurrentConfigVersion();
        EXPECT_TRUE(version == shippedVersion || version == Newer) << version;
        EXPECT_EQ(Get(2)->configVersion, version);
    }
    // More than three rounds show that the update was really interrupted; a hundred would mean
    // that even 1.65 seconds weren't enough for it.
    EXPECT_GT(restarts, 3);
    EXPECT_LT(restarts, 100);
}

TEST_F(RefreshTest, DamagedLevelIsDownloadedAgain)
{
    server.Publish(Newer, {"pond", "reed"});
    Announce(Newer);
    player.Wait(1);
    Files::Write(cache + "LevelConfigs/" + Newer + "/L 2.bytes", "mud");
    // This request finds the damage and returns nothing, but it also starts a new download of the
    // file, which is there half a second later.
    EXPECT_FALSE(Get(2));
    EXPECT_TRUE(Logged("Active journey level cache missing or invalid. level=2, file=L 2.bytes"));
    EXPECT_EQ(player.Errors().size(), 1u);
    player.Wait(0.5f);
    ASSERT_TRUE(Get(2));
    EXPECT_EQ(Get(2)->levelInfo.name, "reed");
}

TEST_F(RefreshTest, MenuChecksForNewerClassicLevels)
{
    // Written before the restart, so that the game finds this configuration when it starts. The
    // test sends no event: starting up must be enough to cause a request.
    Files::Write(ThisDevice().dataFolder + "/remote_config.json",
                 R"({"level_config": {"enable": true, "classic_prefix": ")" + server.Url() +
                     R"(", "classic_cfg_ver": "90000000"}})");
    player.Restart();
    player.Wait(5);
    EXPECT_FALSE(server.TakeRequests().empty());
}

TEST_F(RefreshTest, ClassicUpdateNeedsAllItsFiles)
{
    const std::string mode =
        R"({"ver": "3", "levelCount": 4, "easyPoolLevels": [{"levelInfo": {"name": "new"},
                                 "gridConfig": {"id": 1}, "tiles": [{"x": 1}, {"x": 2}]}]})";
    for (const char* file : {"classiceasydata", "classicnormaldata"})
        server.Put("/" + Newer + "/" + file + ".json", WebServer::Page(mode));
    server.Put("/" + Newer + "/classicharddata.json", WebServer::Page("<html>back soon</html>"));
    auto nameOf = [&] {
        auto easy = ClassicLevelCatalogLogic::EnsureClassicDataAsync(ENumGameMode::Easy);
        player.Wait(0.2f);
        return easy.Result().value()->easyPoolLevels.at(0).levelInfo->name;
    };
    const std::string shipped = nameOf();
    Announce("", Newer);
    player.Wait(4);
    EXPECT_EQ(nameOf(), shipped);
    // Two of the three files are stored, so the update waits as pending and the shipped levels
    // stay. The next refresh asks for the missing file alone.
    const std::string pending = Files::Read(cache + "ClassicLevelConfigs/pending_manifest.json").value_or("");
    EXPECT_TRUE(pending.starts_with(
        R"({"cfg_ver":"90000000","state":"pending","fileCount":3,"downloadedCount":2,"completed":false,)"))
        << pending;

    server.Put("/" + Newer + "/classicharddata.json", WebServer::Page(mode));
    server.TakeRequests();
    ClassicLevelCatalogLogic::TryRefreshRemoteLevelCatalog();
    player.Wait(1);
    EXPECT_EQ(nameOf(), "new");
    EXPECT_EQ(server.TakeRequests(), std::vector{"/" + Newer + "/classicharddata.json"});
    // Three files with a levelCount of 4 give the 12.
    EXPECT_TRUE(Logged("level_update: item_name=" + Newer + ", item_category=12, state=next, mode=classic"));
}

TEST_F(RefreshTest, ClassicLevelThatCantBeClearedIsReplacedByAShippedOne)
{
    // The pair of ones can be cleared, but 2 and 3 are single tiles, so this board can't be
    // emptied. The level that replaces it still comes from the seq pool.
    for (const char* file : {"classiceasydata", "classicnormaldata", "classicharddata"})
        server.Put("/" + Newer + "/" + file + ".json",
                   WebServer::Page(R"({"ver": "3", "levelCount": 1, "seqLevels": [{"levelInfo": {"lv": 1},
                                       "gridConfig": {"id": 1}, "tiles": [{"x": 0, "st": 1}, {"x": 1, "st": 1},
                                       {"x": 2, "st": 2}, {"x": 3, "st": 3}]}]})"));
    Announce("", Newer);
    player.Wait(4);
    EXPECT_TRUE(Logged("level_update: item_name=" + Newer));
    GameLogic::Instance().CreateGame(ENumGameStyle::Classic, ENumGameMode::Easy, EStartPath::Play);
    player.Wait(5);
    ASSERT_TRUE(GameLogic::Instance().InGameData);
    EXPECT_EQ(GameLogic::Instance().InGameData->StagePoolName, "seq");
    EXPECT_EQ(player.Errors().size(), 1u);
}

} // namespace
} // namespace game
