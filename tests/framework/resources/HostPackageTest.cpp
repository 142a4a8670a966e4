#include "framework/resources/HostPackage.h"

#include "PackagePlayer.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "framework/resources/GameSettingData.h"
#include "framework/resources/ResKit.h"

namespace game
{
namespace
{

using Names = std::vector<std::string>;

struct HostPackageTest : testing::Test
{
    PackagePlayer player;

    HostPackage& Pond()
    {
        App::Res->InitHostPackage("Pond", "7");
        player.Wait(0.1f);
        return *App::Res->TryGetPackage("Pond")->host;
    }

    // What went wrong.
    std::string Update()
    {
        HostPackage& pond = Pond();
        Later<std::string> version = pond.UpdatePackageVersion(false);
        player.Wait(0.1f);
        if (version.Result())
            pond.UpdatePackageManifest(*version.Result());
        player.Wait(0.5f);
        if (version.Result() && pond.GetPackageVersion() == *version.Result() && !pond.MissingFiles().empty())
            pond.Download();
        player.Wait(0.5f);
        Names errors = player.Errors();
        return errors.empty() ? "" : errors.front();
    }

    static std::string Folder() { return ThisDevice().dataFolder + "/Packages/Pond"; }
};

TEST_F(HostPackageTest, ANewVersionTakesThePlaceOfTheOldOneWhenAllOfItIsThere)
{
    player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}, {"Assets/reed.txt", "a reed"}});
    EXPECT_EQ(Update(), "");
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
    EXPECT_EQ(player.Asked(),
              (Names{"Pond/Pond.version", "Pond/Pond_1.json", "Pond/lily.txt_1", "Pond/reed.txt_1"}));

    player.Publish("Pond", "2", {{"Assets/lily.txt", "two lilies"}, {"Assets/reed.txt", "a reed"}});
    HostPackage& pond = Pond();
    pond.UpdatePackageManifest("2");
    player.Wait(0.1f);
    EXPECT_EQ(pond.MissingFiles().size(), 1u);
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
    PackageProgress last;
    pond.Download([&](const PackageProgress& progress) { last = progress; });
    player.Wait(0.1f);
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "two lilies");
    EXPECT_EQ(Assets::Bytes("Assets/reed.txt"), "a reed");
    EXPECT_EQ(std::pair(last.totalCount, last.downloadedCount), std::pair(1, 1));
    EXPECT_EQ(std::pair(last.totalBytes, last.downloadedBytes), std::pair(10ll, 10ll));
    pond.ClearUnusedCacheFiles();
    player.Wait(0.1f);
    EXPECT_EQ(Files::List(Folder()), (Names{"manifest.json", "versions"}));
    EXPECT_EQ(Files::List(Folder() + "/versions"), Names{"2"});

    player.Restart();
    player.Asked();
    EXPECT_EQ(Pond().GetPackageVersion(), "2");
    EXPECT_TRUE(App::Res->TryGetPackage("Pond")->IsAllCache("2"));
    EXPECT_EQ(player.Asked(), Names{});
}

} // namespace
} // namespace game
