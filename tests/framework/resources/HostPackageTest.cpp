/*
 * Checks how a host package is fetched, stored and switched from one version to the next, and what
 * stays usable when a step fails. The tests set the server's answers through the player, run an
 * update, and compare the error, the requests, the readable bytes and the folders on disk. An
 * update asks for the version first, then for the manifest of that version, then for the files
 * that are missing. Tasks finish while the player waits, so results are read after a wait.
 * Errors() and RequestedFiles() hand over what was gathered since their last call, so a call whose
 * result is dropped empties the list.
 */
#include "framework/resources/HostPackage.h"

#include "PackagePlayer.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Threads.h"
#include "framework/downloads/PackageDownloadMgr.h"
#include "framework/resources/GameSettingData.h"
#include "framework/resources/ResKit.h"
#include "kit/TestFont.h"
#include <algorithm>
#include <filesystem>
#include <set>

namespace game
{
namespace
{

using Names = std::vector<std::string>;

// A restart of the player keeps the data folder, which is how the tests tell what is on disk from
// what was merely in memory.
struct HostPackageTest : testing::Test
{
    PackagePlayer player;

    // Starts the package with the same generation that Update uses. TryGetPackage gives null for a
    // package that isn't there, so the init has to come before the dereference.
    HostPackage& Pond()
    {
        App::Res->InitHostPackage("Pond", "7");
        player.Wait(0.1f);
        return *App::Res->TryGetPackage("Pond")->host;
    }

    // Updates a package. Returns the error, or an empty string.
    std::string Update(const std::string& packageName = "Pond")
    {
        // The wait has to cover the retries as well: an error that came later would turn up in the
        // next call.
        PackageDownloadMgr::Instance().DownLoadPackage(packageName, "7");
        player.Wait(0.5f);
        const Names errors = player.Errors();
        // A failed update is expected to log one error in all, not one for each attempt.
        EXPECT_LE(errors.size(), 1u);
        return errors.empty() ? "" : errors.front();
    }

    // Built anew at each call, because a test may point dataFolder to another place.
    static std::string Folder() { return ThisDevice().dataFolder + "/Packages/Pond"; }
};

TEST_F(HostPackageTest, NewVersionIsUsedOnceItIsComplete)
{
    player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}, {"Assets/reed.txt", "a reed"}});
    EXPECT_EQ(Update(), "");
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
    // The version is a suffix of the requested name, so lily.txt of version 1 is asked for as
    // lily.txt_1.
    EXPECT_EQ(player.RequestedFiles(),
              (Names{"Pond/Pond.version", "Pond/Pond_1.json", "Pond/lily.txt_1", "Pond/reed.txt_1"}));

    // The reed stays the same, so version 2 can use the one on disk and just the lily is missing.
    player.Publish("Pond", "2", {{"Assets/lily.txt", "two lilies"}, {"Assets/reed.txt", "a reed"}});
    HostPackage& pond = Pond();
    pond.UpdatePackageManifest("2");
    player.Wait(0.1f);
    EXPECT_EQ(pond.MissingFiles().size(), 1u);
    // The new manifest is known here but its lily isn't, so reads still give version 1.
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
    PackageProgress last;
    pond.Download([&](const PackageProgress& progress) { last = progress; });
    player.Wait(0.1f);
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "two lilies");
    EXPECT_EQ(Assets::Bytes("Assets/reed.txt"), "a reed");
    // Progress covers what this download fetches, not the whole package: one file, and the 10
    // bytes of "two lilies".
    EXPECT_EQ(std::pair(last.totalCount, last.downloadedCount), std::pair(1, 1));
    EXPECT_EQ(std::pair(last.totalBytes, last.downloadedBytes), std::pair(10ll, 10ll));
    // After the cleaning, neither version 1 nor a folder of partial downloads is left.
    pond.ClearUnusedCacheFiles();
    player.Wait(0.1f);
    EXPECT_EQ(Files::List(Folder()), (Names{"manifest.json", "versions"}));
    EXPECT_EQ(Files::List(Folder() + "/versions"), Names{"2"});

    player.Restart();
    // Empties the list, so that the check below sees just the requests made after the restart.
    player.RequestedFiles();
    EXPECT_EQ(Pond().GetPackageVersion(), "2");
    EXPECT_TRUE(App::Res->TryGetPackage("Pond")->IsAllCache("2"));
    EXPECT_EQ(player.RequestedFiles(), Names{});
}

TEST_F(HostPackageTest, InvalidResponsesKeepTheOldVersion)
{
    player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}});
    ASSERT_EQ(Update(), "");
    player.Publish("Pond", "2", {{"Assets/lily.txt", "two lilies"}});
    // Builds a manifest of version 2 with a single file. The size is passed as text so that a case
    // can give -1 or the greatest long long; the default 10 is the length of "two lilies".
    const auto manifest = [](const std::string& file, const char* size = "10") {
        return WebServer::Page(R"({"version": "2", "files": [{)" + file + R"(, "size": )" + size + "}]}");
    };
    // Kept as a whole response so that a case can cut off its last byte, which breaks the transfer
    // just before its end.
    const std::string lily = WebServer::Page(Encrypted("two lilies"));
    const struct
    {
        std::string file, answer, error;
    } cases[]{
        {"Pond.version", WebServer::Page("../1"), "'../1' is no valid file name"},
        {"Pond.version", WebServer::Page(""), "'' is no valid file name"},
        {"Pond.version", WebServer::Page("."), "'.' is no valid file name"},
        {"Pond.version", WebServer::Page("2?"), "'2?' is no valid file name"},
        {"Pond_2.json", WebServer::Page("{"), "the manifest is damaged"},
        {"Pond_2.json", WebServer::Page(R"({"version": "3"})"), "the manifest of version 2 is for version 3"},
        {"Pond_2.json", manifest(R"("path": "Assets/../../lily", "name": "lily")"), "is no valid asset path"},
        {"Pond_2.json", manifest(R"("path": "/tmp/lily", "name": "lily")"), "is no valid asset path"},
        {"Pond_2.json", manifest(R"("path": "Assets/..\u0000", "name": "lily")"), "'Assets/.."},
        {"Pond_2.json", manifest(R"("path": "Assets/lily", "name": "a/b")"), "'a/b' is no valid file name"},
        {"Pond_2.json", manifest(R"("path": "lily", "name": "lily")", "-1"), "lily can't have -1 bytes"},
        {"Pond_2.json", manifest(R"("path": "lily", "name": "lily")", "9223372036854775807"),
         "lily can't have 9223372036854775807 bytes"},
        {"lily.txt_2", WebServer::Page(Encrypted("two LILIES")),
         "its size or hash differs from the manifest"},
        {"lily.txt_2", WebServer::Page(Encrypted("two")), "its size or hash differs from the manifest"},
        {"lily.txt_2", WebServer::Page(Encrypted("two lilies and more")), "Failed writing received data"},
        {"lily.txt_2", lily.substr(0, lily.size() - 1), "Transferred a partial file"},
        {"lily.txt_2", WebServer::Page("", "500 Pond is dry"), "the server answered 500"},
        {"lily.txt_2", "", "Server returned nothing"}};
    for (const auto& [file, answer, error] : cases)
    {
        // SetResponse returns the answer it replaces. It is put back at the end of the round, so
        // that the next case has a single fault.
        const std::string right = player.SetResponse("Pond/" + file, answer);
        // A successful update would return an empty text, in which none of these errors can be
        // found, so it fails the check too.
        EXPECT_NE(Update().find(error), std::string::npos) << answer;
        EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily") << answer;
        // After a restart the package has to read its state from disk, which shows that the failed
        // update didn't make version 2 the current one there.
        player.Restart();
        EXPECT_EQ(Pond().GetPackageVersion(), "1") << answer;
        EXPECT_TRUE(Pond().MissingFiles().empty()) << answer;
        player.SetResponse("Pond/" + file, right);
    }
    // After 18 failed rounds in the same folder, the right answers must still lead to version 2,
    // so nothing left behind may block it.
    EXPECT_EQ(Update(), "");
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "two lilies");
}

TEST_F(HostPackageTest, InterruptedDownloadOnlyFetchesMissingFiles)
{
    player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}, {"Assets/reed.txt", "a reed"}});
    // Replacing the response also fetches the published page, which is put back after the restart.
    const std::string reed = player.SetResponse("Pond/reed.txt_1", "");
    EXPECT_NE(Update(), "");
    // One first attempt and then the retries: with maxRetries at 3, the file would be requested 4
    // times.
    EXPECT_EQ(std::ranges::count(player.RequestedFiles(), "Pond/reed.txt_1"), 1 + Pond().maxRetries);
    // The lily has arrived, as the next update doesn't request it again, but files of an
    // incomplete version can't be read.
    EXPECT_EQ(Assets::Has("Assets/lily.txt"), false);

    player.Restart();
    player.SetResponse("Pond/reed.txt_1", reed);
    EXPECT_EQ(Update(), "");
    EXPECT_EQ(player.RequestedFiles(), (Names{"Pond/Pond.version", "Pond/Pond_1.json", "Pond/reed.txt_1"}));
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
}

TEST_F(HostPackageTest, FailedUpdateLeavesThePackageUsableOffline)
{
    player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}});
    ASSERT_EQ(Update(), "");
    player.Publish("Pond", "2", {{"Assets/lily.txt", "two lilies"}});
    const std::string lilies = player.SetResponse("Pond/lily.txt_2", "");
    EXPECT_NE(Update(), "");
    player.RequestedFiles();
    // Called directly because Update passes no third argument. With it, the package is loaded
    // without a request or an error, although the update before it failed.
    const Task loaded = PackageDownloadMgr::Instance().DownLoadPackage("Pond", "7", "");
    player.Wait(0.1f);
    EXPECT_TRUE(loaded.Done());
    EXPECT_EQ(player.Errors(), Names{});
    EXPECT_EQ(player.RequestedFiles(), Names{});
    player.SetResponse("Pond/lily.txt_2", lilies);
    EXPECT_EQ(Update(), "");
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "two lilies");
}

TEST_F(HostPackageTest, DownloadsOfLargeFilesAreResumed)
{
    constexpr size_t MB = 1 << 20;
    const std::string map(3 * MB, 'x');
    player.Publish("Pond", "1", {{"Assets/map.bin", map}});
    std::string page = player.SetResponse("Pond/map.bin_1", "");
    // Sends 2 of the 3 MB.
    player.SetResponse("Pond/map.bin_1", page.substr(0, page.size() - MB)); // then the connection breaks
    EXPECT_NE(Update(), "");

    player.Restart();
    // The content is at the end of the page, so this overwrites the second of its three MB. A
    // download that took this part again would store question marks and differ from the map.
    page.replace(page.size() - 2 * MB, MB, MB, '?'); // has arrived already
    player.SetResponse("Pond/map.bin_1", page);
    EXPECT_EQ(Update(), "");
    EXPECT_EQ(Assets::Bytes("Assets/map.bin"), map);
}

// What has arrived needs no more room on the disk.
TEST_F(HostPackageTest, AnInterruptedDownloadStaysOnANearlyFullDisk)
{
    constexpr long long GB = 1 << 30;
    PackageManifest vast{.version = "1"};
    const std::string partial = Folder() + "/partial/1/";
    const auto free = (long long)std::filesystem::space(ThisDevice().dataFolder).available;
    // Adds files of 2 GB until their total exceeds the free space. With 5 GB free, the loop runs
    // for 0, 2 and 4 GB, which makes 3 files with 6 GB.
    for (long long size = 0; size <= free; size += 2 * GB)
    {
        // The running size serves as the file name and keeps the paths distinct. The reference is
        // valid until the next emplace_back, which may move the elements.
        const PackageFile& map = vast.files.emplace_back("Assets/" + ToText(size), "map.bin", 2 * GB);
        Files::Write(partial + map.path + ".part", "");
        // One byte is missing from each file, so the version fits on the disk if the parts that
        // have arrived are counted.
        std::filesystem::resize_file(partial + map.path + ".part", map.size - 1); // takes no room
    }
    player.SetResponse("Pond/Pond_1.json", WebServer::Page(ToJson(vast)));
    player.SetResponse("Pond/Pond.version", WebServer::Page("1"));
    // The server has no map.bin, so the 404 shows that the update got past the check for space and
    // began to download.
    EXPECT_NE(Update().find("404"), std::string::npos);
    EXPECT_EQ(Files::List(partial + "Assets").size(), vast.files.size());
}

TEST_F(HostPackageTest, DamagedPartsOfAFileAreDownloadedAgain)
{
    const std::string map(3 << 20, 'x');
    player.Publish("Pond", "1", {{"Assets/map.bin", map}});
    // The part is shorter than the file, as long, or one byte longer. Since none of its bytes are
    // right, going on from 1.5 MB would give the right size but a wrong hash, so the file has to
    // be fetched from its start.
    for (size_t size : {map.size() / 2, map.size(), map.size() + 1})
    {
        Files::Write(Folder() + "/partial/1/Assets/map.bin.part", std::string(size, '?'));
        EXPECT_EQ(Update(), "") << size;
        EXPECT_EQ(Assets::Bytes("Assets/map.bin"), map) << size;
        // Deletes the files too, or the next round would begin with version 1 already complete.
        App::Res->DestroyPackage("Pond", true);
    }
}

TEST_F(HostPackageTest, KillWhileUpdatingLeavesACompleteVersion)
{
    player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}, {"Assets/reed.txt", "a reed"}});
    ASSERT_EQ(Update(), "");
    player.Publish("Pond", "2", {{"Assets/lily.txt", "two lilies"}, {"Assets/reed.txt", "two reeds"}});
    engine::TemporaryFolder copies;
    Names moments;
    // Runs one frame at a time until the update ends, and orders a copy of the folder in each
    // frame.
    for (Task update = PackageDownloadMgr::Instance().DownLoadPackage("Pond", "7"); update.Running();)
    {
        moments.push_back(copies.path + "/" + std::to_string(moments.size()));
        // The paths are captured by value because the job may run after this round, when push_back
        // can have moved the strings in moments.
        engine::RunOnWorker([from = Folder(), to = moments.back() + "/Packages/Pond"] { // between two steps
            for (const char* part : {"/versions", "/manifest.json"})
            {
                // Copying doesn't create missing parent folders, so they have to exist first.
                std::filesystem::create_directories(to);
                std::filesystem::copy(from + part, to + part, std::filesystem::copy_options::recursive);
            }
            return true;
        });
        player.Wait(1 / 60.f);
    }
    std::set<std::string> versions;
    for (const std::string& moment : moments)
    {
        // Each copy becomes the data folder of a new run, as if the app had been killed at that
        // moment.
        ThisDevice().dataFolder = moment;
        player.Restart();
        const std::string version = Pond().GetPackageVersion();
        EXPECT_TRUE(Pond().MissingFiles().empty()) << moment;
        EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), version == "1" ? "a lily" : "two lilies") << moment;
        EXPECT_EQ(Assets::Bytes("Assets/reed.txt"), version == "1" ? "a reed" : "two reeds") << moment;
        versions.insert(version);
    }
    // Both versions must occur. If the copies all lay on one side of the switch, the test would
    // tell nothing about it.
    EXPECT_EQ(versions, (std::set<std::string>{"1", "2"}));
}

TEST_F(HostPackageTest, AVersionThatIsTooLargeForTheDiskLeavesNoFiles)
{
    player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}});
    ASSERT_EQ(Update(), "");
    // The shift needs 64 bits: 2 << 30 is 2147483648, one more than a 32-bit int can hold.
    const PackageFile map{.path = "Assets/map.bin", .name = "map.bin", .size = 2ll << 30};
    const PackageManifest vast{.version = "2", .files = std::vector(5'000, map)}; // 10 TB
    player.SetResponse("Pond/Pond_2.json", WebServer::Page(ToJson(vast)));
    player.SetResponse("Pond/Pond.version", WebServer::Page("2"));
    Files::Write(Folder() + "/versions/2/Assets/reed.txt", "a reed"); // from an interrupted download
    EXPECT_NE(Update().find("version 2 doesn't fit on the disk"), std::string::npos);
    EXPECT_EQ(Files::List(Folder()), (Names{"manifest.json", "versions"}));
    // The reed was written to versions/2, so a refused update also has to remove what an earlier
    // attempt left there.
    EXPECT_EQ(Files::List(Folder() + "/versions"), Names{"1"});
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
}

TEST_F(HostPackageTest, UsesTheFallbackServer)
{
    player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}});
    // The player's server is set as the fallback alone, so an update that succeeds must have gone
    // on to the second URL.
    GameSettingData::Setting().SetCdnUrl("http://127.0.0.1:1");
    GameSettingData::Setting().SetCdnUrlFallback(player.Server());
    EXPECT_EQ(Update(), "");
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
}

TEST_F(HostPackageTest, ShippedFilesNeedNoServer)
{
    player.Ship("Pond", "1", {{"Assets/lily.txt", "a lily"}});
    // No update is run here: starting the package has to be enough to find the shipped version.
    EXPECT_EQ(Pond().GetPackageVersion(), "1");
    EXPECT_TRUE(App::Res->TryGetPackage("Pond")->IsAllCache("1"));
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
    EXPECT_EQ(player.RequestedFiles(), Names{});
}

TEST_F(HostPackageTest, AnUpdateOfTheAppBringsItsVersion)
{
    // Pond() has a fixed generation, so the package is started by hand. The content is the same in
    // both versions and the number alone tells them apart. The third round goes from version 2
    // back to 1, but for another generation.
    for (const std::string generation : {"", "7"})
        for (const std::string version : {"1", "2"})
        {
            player.Ship("Pond", version, {{"Assets/lily.txt", "a lily"}}, generation);
            player.Restart();
            App::Res->InitHostPackage("Pond", generation);
            player.Wait(0.1f);
            EXPECT_EQ(App::Res->TryGetPackage("Pond")->host->GetPackageVersion(), version) << generation;
        }
}

// The version that was downloaded last for a generation may be that of another package.
TEST_F(HostPackageTest, AnUpdateOfTheAppBringsItsVersionAfterADownloadOfAnotherPackage)
{
    player.Publish("Lake", "1", {{"Assets/reed.txt", "a reed"}});
    // Lake is downloaded for generation 7, which Pond() uses as well. Its version 1 must not keep
    // Pond from going on to the shipped version 2.
    EXPECT_EQ(Update("Lake"), "");
    for (const std::string version : {"1", "2"})
    {
        player.Ship("Pond", version, {{"Assets/lily.txt", "a lily"}});
        player.Restart();
        EXPECT_EQ(Pond().GetPackageVersion(), version);
    }
}

TEST_F(HostPackageTest, ShippedFilesCanBeUsedAgainAfterTheCacheWasCleared)
{
    player.Ship("Pond", "1", {{"Assets/lily.txt", "a lily"}});
    for (int times = 0; times < 2; ++times)
    {
        // In the second round the cache has just been cleared, so starting the package again has
        // to make the shipped file readable.
        Pond();
        EXPECT_EQ(App::Res->LoadRawText("Assets/lily.txt", "Pond"), "a lily");
        App::Res->ClearAllCache("");
    }
}

TEST_F(HostPackageTest, TextsComeFromThePackageThatIsNamed)
{
    player.Publish("Pond", "1", {{"Assets/info.txt", "a pond"}});
    player.Publish("Lake", "1", {{"Assets/info.txt", "a lake"}, {"Assets/reed.txt", "a reed"}});
    TemporaryFolder build;
    // The same path now exists in the build and in both packages, so the text tells which of them
    // was read.
    Files::Write(build.path + "/Assets/info.txt", "the build");
    Assets::AddFolder(build.path);
    EXPECT_EQ(Update("Pond"), "");
    EXPECT_EQ(Update("Lake"), "");
    EXPECT_EQ(App::Res->LoadRawText("Assets/info.txt", "Pond"), "a pond");
    EXPECT_EQ(App::Res->LoadRawText("Assets/info.txt", "Lake"), "a lake");
    EXPECT_EQ(App::Res->LoadRawText("Assets/info.txt", "GamePackage"), "the build");
    // Lake has this file, but a text is not looked up in other packages than the named one.
    EXPECT_EQ(App::Res->LoadRawText("Assets/reed.txt", "Pond"), std::nullopt);
}

// Measures a text in a font family. Equal widths are taken as a sign that two families use the
// same glyphs.
static float WidthIn(const std::string& family, const std::string& text)
{
    Ref<Node> label = Scene::Root().Add("label");
    label->font.family = family;
    label->text = text;
    return label->TextSize().x;
}

// An update deletes the file from which the font was read.
TEST_F(HostPackageTest, TextsHaveTheFontOfThePackageOnceItIsThere)
{
    // Without the package the widths must differ, or the equal widths below would prove nothing.
    EXPECT_NE(WidthIn("Kuicksand", "Lily 1"), WidthIn("Quicksand", "Lily 1"));
    // The version is part of the measured text, so the second round needs the digit 2, which has
    // not been measured before the first file is replaced.
    for (const std::string version : {"1", "2"})
    {
        player.Publish("Pond", version, {{"Fonts/lily.ttf", Kuicksand()}, {"Assets/lily.txt", version}});
        EXPECT_EQ(Update(), "");
        EXPECT_EQ(WidthIn("Kuicksand", "Lily " + version), WidthIn("Quicksand", "Lily " + version));
    }
}

TEST_F(HostPackageTest, DamagedShippedFilesAreDownloaded)
{
    // The shipped lily has 7 bytes where the published one has 6; the reed is the same in both.
    player.Ship("Pond", "1", {{"Assets/lily.txt", "a lilac"}, {"Assets/reed.txt", "a reed"}});
    GameSettingData::Setting().ClearDefaultPlayMode(); // the build has files, but no version
    player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}, {"Assets/reed.txt", "a reed"}});
    EXPECT_EQ(Update(), "");
    // The reed is missing from the requests because the shipped one matches the manifest and is
    // used.
    EXPECT_EQ(player.RequestedFiles(), (Names{"Pond/Pond.version", "Pond/Pond_1.json", "Pond/lily.txt_1"}));
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
    EXPECT_EQ(Assets::Bytes("Assets/reed.txt"), "a reed");
}

TEST_F(HostPackageTest, IsAllCacheLogsTheReason)
{
    EXPECT_FALSE(App::Res->TryGetPackage("GamePackage")->IsAllCache());
    Pond();
    // The reference is used across the update below, which therefore has to keep the same package
    // object.
    const ResourcePackage& pond = *App::Res->TryGetPackage("Pond");
    EXPECT_FALSE(pond.IsAllCache());
    // The messages say that IsAllCache can be used in host mode only, and that there is no package
    // Pond.
    EXPECT_EQ(player.Errors(), (Names{"IsAllCache只能在Host模式使用", "不存在资源包 Pond"}));
    player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}});
    EXPECT_EQ(Update(), "");
    EXPECT_TRUE(pond.IsAllCache());
    EXPECT_FALSE(pond.IsAllCache("2"));
    // The message says that the version differs. The successful check before it has logged
    // nothing.
    EXPECT_EQ(player.Errors(), Names{"版本号不同"});
    // The version still matches after this, so the check has to notice the missing file itself.
    Files::Remove(Folder() + "/versions/1/Assets/lily.txt");
    EXPECT_FALSE(pond.IsAllCache("1"));
}

} // namespace
} // namespace game
