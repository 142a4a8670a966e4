#include "framework/storage/LocalStorageKit.h"
#include "engine/host/Device.h"
#include "engine/host/Preferences.h"
#include "engine/tree/Scene.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "sdk/core/account/AccountManager.h"
#include <gtest/gtest.h>

namespace game
{

struct LocalStorageKitTest : testing::Test
{
    Player player;
    TemporaryFolder folder;

    LocalStorageKitTest() { ThisDevice().dataFolder = folder.path; }
    ~LocalStorageKitTest() override { ThisDevice().dataFolder.clear(); }

    static std::string Keys() { return Preferences::Get("STORAGE_ALL_KEYS_KEY", ""); }
};

TEST_F(LocalStorageKitTest, StoresValuesAndTheirTypes)
{
    LocalStorageKit kit;
    kit.SetData("BGM_VOLUME", 0.5f);
    kit.SetData("STORAGE_CDN", 7);
    kit.SetData("STORAGE_CDN", "https://cdn.example");
    EXPECT_EQ(Keys(), R"({"BGM_VOLUME":1,"STORAGE_CDN":2})");
    EXPECT_EQ(Preferences::Get("_BGM_VOLUME", 0.f), 0.5f);
    EXPECT_EQ(kit.GetData("STORAGE_CDN", ""), "https://cdn.example");

    kit.DeleteKey("STORAGE_CDN");
    kit.DeleteKey("never set");
    EXPECT_FALSE(kit.HasKey("STORAGE_CDN"));
    kit.DeleteKey("BGM_VOLUME");
    EXPECT_EQ(Keys(), "{}");
}

TEST_F(LocalStorageKitTest, ReturnsDefaultsForUnknownKeys)
{
    LocalStorageKit kit;
    EXPECT_EQ(kit.GetData("coins", 7), 7);
    EXPECT_EQ(kit.GetData("name", "d"), "d");
    EXPECT_TRUE(kit.GetData("sound", true));
}

TEST_F(LocalStorageKitTest, DeviceIdIsKnownBeforeTheAccountStarts)
{
    LocalStorageKit kit;
    const std::string id = kit.GetDeviceId();
    EXPECT_EQ(id.size(), 36);
    sdk::AccountManager::Instance().Prepare();
    EXPECT_EQ(sdk::AccountDataStore::Instance().CurrentDevice.DeviceId, id);
}

TEST_F(LocalStorageKitTest, OnlyTheNumberOneIsTrue)
{
    LocalStorageKit kit;
    kit.SetData("sound", true);
    EXPECT_EQ(kit.GetData("sound", 0), 1);
    EXPECT_TRUE(kit.GetData("sound", false));
    kit.SetData("sound", 2);
    EXPECT_FALSE(kit.GetData("sound", true));
}

TEST_F(LocalStorageKitTest, RejectsEmptyKeys)
{
    LocalStorageKit kit;
    EXPECT_FALSE(kit.HasKey(""));
    EXPECT_EQ(player.Errors().size(), 0);
    kit.SetData("", 1);
    kit.DeleteKey("");
    EXPECT_EQ(kit.GetData("", 7), 7);
    EXPECT_TRUE(kit.GetData("", true));
    EXPECT_EQ(player.Errors(), std::vector<std::string>(4, "key 为空"));
    kit.SetPlayerID("");
    EXPECT_EQ(player.Errors(), std::vector<std::string>{"id 为空"});
    EXPECT_EQ(Keys(), "");
}

TEST_F(LocalStorageKitTest, EachPlayerHasSeparateValues)
{
    LocalStorageKit kit;
    kit.SetData("coins", 12);
    kit.SetPlayerID("ann");
    EXPECT_FALSE(kit.HasKey("coins"));
    kit.SetData("coins", 3);
    EXPECT_EQ(Preferences::Get("ann_coins", 0), 3);
    EXPECT_EQ(Preferences::Get("_coins", 0), 12);
    kit.DeleteKey("coins");
    EXPECT_EQ(Keys(), R"({"coins":0})") << "the other one still has theirs";

    kit.SetPlayerID("guest_42");
    kit.SetData("coins", 4);
    EXPECT_EQ(Preferences::Get("guest_42_coins", 0), 4);
}

TEST_F(LocalStorageKitTest, FindsValuesUnderEscapedIds)
{
    Preferences::Set("guest_42_STORAGE_ALL_KEYS_KEY", R"({"coins":0,"muted":3})");
    Preferences::Set("guest_42_coins", 300);
    Preferences::Set("guest_42_muted", true);
    Preferences::Set("guest%5F42_STORAGE_ALL_KEYS_KEY", R"({"coins":0,"name":2})"); // newer
    Preferences::Set("guest%5F42_coins", 5);
    Preferences::Set("guest%5F42_name", "Ann");
    for (int start = 0; start < 2; ++start)
    {
        LocalStorageKit kit;
        kit.SetPlayerID("guest_42");
        EXPECT_EQ(kit.GetData("coins", 0), 5 + start);
        EXPECT_EQ(kit.GetData("name", ""), "Ann");
        EXPECT_TRUE(kit.GetData("muted", false));
        EXPECT_EQ(Preferences::Get("guest_42_STORAGE_ALL_KEYS_KEY", ""), R"({"coins":0,"muted":3,"name":2})");
        kit.SetData("coins", 6);
    }
}

TEST_F(LocalStorageKitTest, BeforeDataChangeStillWritesToTheOldPlayer)
{
    LocalStorageKit kit;
    std::string calls;
    kit.beforeDataChange.Connect(&kit, [&] { kit.SetData("last words", "good night"), calls += "leaves "; });
    kit.afterDataChange.Connect(&kit, [&] { calls += kit.GetData("last words", "nothing") + " "; });
    kit.SetPlayerID("ann");
    kit.SetPlayerID("ann");
    EXPECT_EQ(calls, "leaves nothing ");
    EXPECT_EQ(Preferences::Get("_last words", ""), "good night");
}

TEST_F(LocalStorageKitTest, SavesWhenTheGamePauses)
{
    LocalStorageKit kit;
    kit.SetData("coins", 12);
    kit.OnApplicationPause(true);
    kit.SetData("coins", 13);
    kit.OnApplicationPause(false);

    Preferences::Load();
    LocalStorageKit next;
    EXPECT_EQ(next.GetData("coins", 0), 12);
    next.SetData("name", "Ann");
    EXPECT_EQ(Keys(), R"({"coins":0,"name":2})");
}

TEST_F(LocalStorageKitTest, SavesAllChangesOfAFrameOrNone)
{
    LocalStorageKit kit;
    kit.SetData("coins", 12);
    kit.Save();
    kit.SetData("hammers", 1);
    kit.Save();
    Preferences::Load();
    EXPECT_FALSE(kit.HasKey("coins"));

    kit.SetData("coins", 12);
    kit.SetData("hammers", 1);
    kit.Save();
    Scene::Frame(0);
    Preferences::Load();
    EXPECT_TRUE(kit.HasKey("coins") && kit.HasKey("hammers"));
}

TEST_F(LocalStorageKitTest, DamagedIndexIsRebuilt)
{
    LocalStorageKit().SetData("coins", 12);
    for (const char* damaged : {"{\"coins\":", "[]]", "{\"coins\":{}}"})
    {
        Preferences::Set("STORAGE_ALL_KEYS_KEY", damaged);
        LocalStorageKit kit;
        std::vector<std::string> errors = player.Errors();
        ASSERT_EQ(errors.size(), 1) << damaged;
        EXPECT_EQ(errors[0].find("Json Deserialize Error : "), 0) << errors[0];
        EXPECT_EQ(kit.GetData("coins", 0), 12);
        kit.SetData("name", "Ann");
        EXPECT_EQ(Keys(), R"({"coins":0,"name":2})");
    }

    Preferences::Set("ann_volume", 1.f);
    Preferences::Set("ann_date", "20261224");
    Preferences::Set("ann_STORAGE_VERSION_KEY", 4);
    Preferences::Set("ann_STORAGE_ALL_KEYS_KEY", "{");
    LocalStorageKit kit;
    kit.SetPlayerID("ann");
    EXPECT_EQ(player.Errors().size(), 1);
    EXPECT_EQ(kit.GetStorageVersion(), 0) << "other values may be lost, too";
    kit.SetData("muted", true);
    EXPECT_EQ(Preferences::Get("ann_STORAGE_ALL_KEYS_KEY", ""), R"({"date":2,"muted":3,"volume":1})");
}

} // namespace game
