#include "framework/downloads/PackageDownloadMgr.h"

#include "PackagePlayer.h"
#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "framework/resources/GameSettingData.h"
#include "framework/resources/ResKit.h"
#include <algorithm>

namespace game
{
namespace
{

using Names = std::vector<std::string>;

struct PackageDownloadMgrTest : testing::Test
{
    PackagePlayer player;
    Names calls;

    PackageDownloadMgrTest() { player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}}); }

    static PackageDownloadMgr& Downloads() { return PackageDownloadMgr::Instance(); }

    Task Start(const std::string& packageName, const std::string& generation,
               const PackageDownloadMgr::Version& version = "")
    {
        return Downloads().DownLoadPackage(
            packageName, generation, version, [this] { calls.push_back("success"); },
            [this] { calls.push_back("fail"); }, [this](float progress) { lastProgress = progress; });
    }

    // Downloads a package. Returns the callbacks that were called.
    Names Load(const std::string& packageName, const std::string& generation,
               const PackageDownloadMgr::Version& version = "")
    {
        Start(packageName, generation, version);
        player.Wait(0.5f);
        return std::exchange(calls, {});
    }

    float lastProgress = 0;
};

TEST_F(PackageDownloadMgrTest, DeletedPackagesReplaceNoAssets)
{
    TemporaryFolder shipped;
    Files::Write(shipped.path + "/Assets/lily.txt", "a bud");
    Assets::AddFolder(shipped.path);
    Load("Pond", "7");
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
    App::Res->DestroyPackage("Pond", true);
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a bud");
    player.Errors();
}

TEST_F(PackageDownloadMgrTest, APackageDeletedDuringItsDownloadStaysDeleted)
{
    App::Res->InitHostPackage("Pond", "7");
    player.Wait(0.1f);
    Start("Pond", "7");
    App::Res->DestroyPackage("Pond", true);
    player.Wait(0.5f);
    EXPECT_EQ(calls, Names{"fail"});
    EXPECT_FALSE(Assets::Has("Assets/lily.txt"));
    player.Errors();
}

TEST_F(PackageDownloadMgrTest, APackageDestroyedDuringItsUpdateCanBeLoadedAgain)
{
    Load("Pond", "7");
    player.Publish("Pond", "2", {{"Assets/lily.txt", "two lilies"}});
    Downloads().DownLoadPackage("Pond", "7");
    App::Res->DestroyPackage("Pond");
    EXPECT_EQ(Load("Pond", "7"), Names{"success"});
    EXPECT_EQ(App::Res->LoadRawText("Assets/lily.txt", "Pond"), "a lily");
    player.Errors();
}

TEST_F(PackageDownloadMgrTest, APackageDeletedDuringItsInstallationStaysDeleted)
{
    player.Ship("Pond", "0", {{"Assets/lily.txt", "a bud"}});
    const std::function<void()> deletions[]{[] { App::Res->DestroyPackage("Pond", true); },
                                            [] { App::Res->ClearAllCache("Po"); }};
    for (const auto& remove : deletions)
    {
        player.Restart();
        Start("Pond", "7");
        remove();
        player.Wait(0.5f);
        EXPECT_EQ(std::exchange(calls, {}), Names{"fail"});
        EXPECT_FALSE(Assets::Has("Assets/lily.txt"));
        EXPECT_FALSE(Files::Exists(ResKit::GetDefaultSandboxRoot() + "/Pond"));
    }
    player.Errors();
}

// At some of these moments, another thread writes to the package's folder.
TEST_F(PackageDownloadMgrTest, APackageCanBeClearedAtAnyMomentOfItsDownload)
{
    player.Ship("Pond", "0", {{"Assets/lily.txt", "a bud"}});
    for (int frame = 0; frame < 25; ++frame)
    {
        Start("Pond", "7", "1");
        player.Wait(float(frame) / 60);
        EXPECT_TRUE(App::Res->ClearAllCache("Pond"));
        Load("Pond", "7", "0");
        EXPECT_EQ(App::Res->LoadRawText("Assets/lily.txt", "Pond"), "a bud") << "cleared in frame " << frame;
    }
    player.Errors();
}

// The first request is repeated when it fails, and the second one comes while that is running.
TEST_F(PackageDownloadMgrTest, APackageClearedDuringItsDownloadCanBeLoadedAgainAtOnce)
{
    PackagePlayer::Files lilies;
    for (int i = 0; i < 50; ++i)
        lilies["Assets/lily" + std::to_string(i)] = "a lily";
    player.Publish("Pond", "2", lilies);
    App::Res->InitHostPackage("Pond", "7");
    player.Wait(0.1f);
    Downloads().DownLoadPackage("Pond", "7", "", {}, [this] { Start("Pond", "7"); });
    App::Res->ClearAllCache("Pond");
    const std::string folder = ResKit::GetDefaultSandboxRoot() + "/Pond/versions/2/Assets";
    for (int frame = 0; frame < 100 && Files::List(folder).empty(); ++frame)
        player.Wait(1 / 60.f);
    Start("Pond", "7");
    player.Wait(1);
    EXPECT_EQ(calls, (Names{"success", "success"}));
    for (const auto& [path, lily] : lilies)
        EXPECT_EQ(App::Res->LoadRawText(path, "Pond"), lily);
    player.Errors();
}

TEST_F(PackageDownloadMgrTest, ADownloadAbortedDuringTheInstallationFails)
{
    player.Ship("Pond", "0", {{"Assets/lily.txt", "a bud"}});
    Start("Pond", "7", "1");
    Downloads().AbortAllDownload();
    player.Wait(0.5f);
    EXPECT_EQ(calls, Names{"fail"});
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a bud");
    player.Errors();
}

// They come while the version that ships with the build is being installed.
TEST_F(PackageDownloadMgrTest, EachRequestGetsTheVersionThatItAskedFor)
{
    player.Ship("Pond", "0", {{"Assets/lily.txt", "a bud"}});
    player.SetResponse("Pond/Pond.version", "");
    Start("Pond", "7", std::nullopt);
    Start("Pond", "7", "1");
    player.Wait(0.5f);
    EXPECT_EQ(calls, (Names{"success", "fail"}));
    player.Errors();
}

TEST_F(PackageDownloadMgrTest, DownloadsOnlyWhatIsMissing)
{
    EXPECT_EQ(Load("Pond", "7"), Names{"success"});
    EXPECT_EQ(lastProgress, 1);
    EXPECT_EQ(PackageDownloadMgr::LastDownloadedVersion("Pond", "7"), "1");
    EXPECT_EQ(player.Errors(), Names{"不存在资源包 Pond"});

    player.RequestedFiles();
    player.Publish("Pond", "2", {{"Assets/lily.txt", "two lilies"}});
    EXPECT_EQ(Load("Pond", "7"), Names{"success"});
    EXPECT_EQ(Load("Pond", "7", std::nullopt), Names{"success"});
    EXPECT_EQ(player.RequestedFiles(), Names{});
    EXPECT_TRUE(Downloads().IsCachedPackage("Pond", "7", ""));
    EXPECT_TRUE(Downloads().IsCachedPackage("Pond", "8", std::nullopt));
    EXPECT_FALSE(Downloads().IsCachedPackage("Lake", "7", ""));

    EXPECT_EQ(Load("Pond", "8"), Names{"success"});
    EXPECT_EQ(PackageDownloadMgr::LastDownloadedVersion("Pond", "8"), "2");
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "two lilies");
    EXPECT_EQ(player.Errors(), Names{"版本号不同"});
}

TEST_F(PackageDownloadMgrTest, PackagesOfOneGenerationCanBeUsedOffline)
{
    player.Publish("Lake", "5", {{"Assets/reed.txt", "a reed"}});
    for (const char* name : {"Pond", "Lake"})
        EXPECT_EQ(Load(name, "7"), Names{"success"});
    player.Restart();
    player.RequestedFiles();
    for (const char* name : {"Pond", "Lake"})
        EXPECT_EQ(Load(name, "7"), Names{"success"}) << name;
    EXPECT_EQ(player.RequestedFiles(), Names{});
    player.Errors();
}

TEST_F(PackageDownloadMgrTest, FailureCallsOnFailOnce)
{
    const std::pair<std::string, std::string> cases[]{
        {"Lake", "7"}, {"Pond", ""}, {"GamePackage", "7"}, {"../Pond", "7"}};
    for (const auto& [packageName, generation] : cases)
        EXPECT_EQ(Load(packageName, generation), Names{"fail"}) << packageName;
    EXPECT_GE(player.Errors().size(), 4u);
}

TEST_F(PackageDownloadMgrTest, SimulatedPackageNeedsNoDownload)
{
    GameSettingData::Setting().SetDefaultPackagePlayMode(
        {.packageName = "Pond", .playMode = PlayMode::Simulation});
    EXPECT_EQ(Load("Pond", ""), Names{"success"});
    EXPECT_EQ(lastProgress, 1);
    EXPECT_EQ(player.RequestedFiles(), Names{});
}

TEST_F(PackageDownloadMgrTest, AbortedDownloadCanBeRestarted)
{
    App::Res->InitHostPackage("Pond", "7");
    player.Wait(0.1f);
    Start("Pond", "7");
    Downloads().AbortDownload("Pond");
    Start("Pond", "7");
    Downloads().AbortAllDownload();
    EXPECT_EQ(std::exchange(calls, {}), (Names{"fail", "fail"}));
    Start("Pond", "7");
    Start("Pond", "8"); // joins the running download
    player.Wait(0.5f);
    EXPECT_EQ(calls, (Names{"success", "success"}));
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
    EXPECT_EQ(std::ranges::count(player.RequestedFiles(), "Pond/lily.txt_1"), 1);
    player.Errors();
}

// Otherwise a callback that starts the download again could overflow the stack.
TEST_F(PackageDownloadMgrTest, FailsAfterTheCallIfNothingCanBeWritten)
{
    App::Res->InitHostPackage("Pond", "7");
    player.Wait(0.1f);
    Files::Write(ResKit::GetDefaultSandboxRoot(), "a file in place of the folder");
    Start("Pond", "7");
    EXPECT_EQ(calls, Names{});
    player.Wait(0.1f);
    EXPECT_EQ(calls, Names{"fail"});
    player.Errors();
}

// The files are all there then, but not in use yet.
TEST_F(PackageDownloadMgrTest, ADownloadAbortedAfterItsLastFileCanBeCompleted)
{
    const std::string file = ResKit::GetDefaultSandboxRoot() + "/Pond/versions/1/Assets/lily.txt";
    Start("Pond", "7", "1");
    for (int frame = 0; frame < 100 && !Files::Read(file); ++frame)
        player.Wait(1 / 60.f);
    Downloads().AbortDownload("Pond");
    EXPECT_EQ(std::exchange(calls, {}), Names{"fail"});
    EXPECT_FALSE(Assets::Has("Assets/lily.txt"));
    EXPECT_EQ(Load("Pond", "7", "1"), Names{"success"});
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
    player.Errors();
}

} // namespace
} // namespace game
