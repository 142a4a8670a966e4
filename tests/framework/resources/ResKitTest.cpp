/*
 * Checks loading, tagging and releasing of assets, reading of raw files, and deletion of packages
 * on disk. One temporary folder is both the source of the assets and the data folder, so tests can
 * write a file and load it, or look for what a call has deleted. Asynchronous loads are checked
 * before and after the player waits, since they finish during the wait and not within the call.
 */
#include "framework/resources/ResKit.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace game
{

// The members are destroyed in reverse order, so res goes before the folder that holds its files.
struct ResKitTest : testing::Test
{
    Player player;
    TemporaryFolder folder;
    ResKit res;

    ResKitTest()
    {
        Write("Tiles/lily.txt", "a lily");
        Assets::AddFolder(folder.path);
        ThisDevice().dataFolder = folder.path;
        res.InitOfflinePackage("Pond");
        res.SetDefaultPackage(res.TryGetPackage("Pond"));
    }
    // dataFolder outlives the fixture, so it must not go on naming a folder that is about to be
    // deleted.
    ~ResKitTest() override { ThisDevice().dataFolder.clear(); }

    void Write(const std::string& file, const std::string& content) const
    {
        Files::Write(folder.path + "/" + file, content);
    }
    bool Has(const std::string& file) const { return Files::Exists(folder.path + "/" + file); }

    // A weak_ptr that expires when the package releases the asset.
    std::weak_ptr<Asset> Watch(const std::string& path) { return res.TryGetPackage("Pond")->Get(path); }
};

TEST_F(ResKitTest, InitializesAPackageOnce)
{
    // The constructor has started this package already, so a second start is done at once, unlike
    // that of a new package below.
    EXPECT_TRUE(res.InitOfflinePackage("Pond").Done());
    Task second = res.InitSimulatePackage("Second");
    EXPECT_FALSE(second.Done());
    player.Wait(0.1f);
    EXPECT_TRUE(second.Done());
    EXPECT_NE(res.TryGetPackage("Second"), nullptr);
}

TEST_F(ResKitTest, LoadAssetAsyncNeverCompletesWithinTheCall)
{
    Future<bool> lily = res.LoadAssetAsync("Tiles/lily.txt", "Tiles");
    Future<bool> rose = res.LoadAssetAsync("Tiles/rose.txt", "Tiles", "no such package: the default one");
    EXPECT_FALSE(lily.Done());
    player.Wait(0.1f);
    EXPECT_EQ(lily.Result(), true);
    EXPECT_EQ(rose.Result(), false);
    EXPECT_TRUE(res.LoadAsset("Tiles/lily.txt", "Tiles"));
    EXPECT_FALSE(res.LoadAsset("Tiles/rose.txt", "Tiles"));

    res.SetDefaultPackage(nullptr);
    Future<bool> nowhere = res.LoadAssetAsync("Tiles/lily.txt", "Tiles");
    EXPECT_FALSE(nowhere.Done());
    player.Wait(0.1f);
    EXPECT_EQ(nowhere.Result(), false);
    // Three loads have given false, the rose twice and the lily without a default package, but
    // they log one error in all.
    EXPECT_EQ(player.Errors().size(), 1u);
}

TEST_F(ResKitTest, AssetIsFreedWithItsLastTag)
{
    std::weak_ptr<Asset> lily = Watch("Tiles/lily.txt");
    res.LoadAsset("Tiles/lily.txt", "Screen");
    // A tag holds an asset once, however often it was loaded: a single release of Screen is enough
    // below.
    res.LoadAsset("Tiles/lily.txt", "Screen");
    res.LoadAsset("Tiles/lily.txt", "Board");
    res.ReleaseAsset("Screen");
    EXPECT_FALSE(lily.expired());

    // With false the tag lets go of the lily, but the asset stays in memory until a later release
    // cleans up. Naming an unknown package doesn't do that; releasing an unused tag does.
    res.ReleaseAsset("Board", "", false);
    EXPECT_FALSE(lily.expired());
    res.ReleaseAsset("Board", "no such package");
    EXPECT_FALSE(lily.expired());
    res.ReleaseAsset("a tag that holds nothing");
    EXPECT_TRUE(lily.expired());
}

TEST_F(ResKitTest, ReleaseWhileLoadingGivesFalse)
{
    std::weak_ptr<Asset> lily = Watch("Tiles/lily.txt");
    Future<bool> first = res.LoadAssetAsync("Tiles/lily.txt", "Screen");
    res.ReleaseAsset("Screen");
    EXPECT_FALSE(lily.expired());
    // The same tag is used again before the first load has ended. The release must cancel the
    // first request and leave this one alone.
    Future<bool> second = res.LoadAssetAsync("Tiles/lily.txt", "Screen");
    player.Wait(0.1f);
    EXPECT_EQ(first.Result(), false);
    EXPECT_EQ(second.Result(), true);

    Future<bool> last = res.LoadAssetAsync("Tiles/lily.txt", "Board");
    res.Destroy();
    player.Wait(0.1f);
    EXPECT_EQ(last.Result(), false);
    EXPECT_TRUE(lily.expired());
}

TEST_F(ResKitTest, ReadsRawFiles)
{
    // The text starts with a byte order mark, which LoadRawText removes and LoadRawData keeps.
    Write("Levels/marked.json", "\uFEFF{}");
    Write("Levels/packed.bytes", std::string("\0\xFF\r\n", 4));
    EXPECT_EQ(res.LoadRawText("Levels/marked.json"), "{}");
    EXPECT_EQ(res.LoadRawData("Levels/marked.json"), "\uFEFF{}");
    Future<std::optional<std::string>> packed = res.LoadRawDataAsync("Levels/packed.bytes");
    Future<std::optional<std::string>> missing = res.LoadRawTextAsync("Levels/missing.json");
    player.Wait(0.1f);
    EXPECT_EQ(packed.Result(), std::string("\0\xFF\r\n", 4));
    EXPECT_TRUE(missing.Done());
    // The outer optional tells whether the load has ended, the inner one whether there was such a
    // file.
    EXPECT_FALSE(missing.Result()->has_value());
}

TEST_F(ResKitTest, ClearAllCacheDeletesByPrefix)
{
    // Having nothing to delete counts as success.
    EXPECT_TRUE(res.ClearAllCache("Pond"));
    for (const char* name : {"Pond", "Pondlight", "Lake"})
        Write(std::string("Packages/") + name + "/file", "");
    // Destroying a package takes its exact name and spares Pondlight, while ClearAllCache treats
    // the name as a prefix and deletes that too.
    res.DestroyPackage("Pond", true);
    EXPECT_EQ(res.TryGetPackage("Pond"), nullptr);
    EXPECT_FALSE(Has("Packages/Pond"));
    EXPECT_TRUE(Has("Packages/Pondlight"));
    EXPECT_TRUE(res.ClearAllCache("Pond"));
    EXPECT_FALSE(Has("Packages/Pondlight"));
    EXPECT_TRUE(Has("Packages/Lake"));
}

} // namespace game
