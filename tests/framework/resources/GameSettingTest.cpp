#include "engine/assets/Assets.h"
#include "framework/App.h"
#include "framework/resources/GameSettingData.h"
#include "framework/storage/LocalStorageKit.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{

TEST(GameSettingTest, ReadsTheDefaultPackage)
{
    Player player;
    EXPECT_NE(GameSettingData::Setting().GetDefaultPackageElement(), nullptr); // a built-in default
    EXPECT_EQ(player.Errors(), std::vector<std::string>{"需要在Resources创建GameSetting文件"});

    Assets::AddFolder("../../assets");
    const BuiltinPackageElement* element = GameSettingData::Setting().GetDefaultPackageElement();
    ASSERT_NE(element, nullptr);
    EXPECT_EQ(element->packageName, "GamePackage");
    EXPECT_EQ(element->playMode, PlayMode::Offline);
    EXPECT_EQ(element->packageVersion, "1");
    EXPECT_EQ(GameSettingData::GetGatewayUrl(), std::nullopt);
    GameSettingData::Setting().hostUrl = "https://pond";
    EXPECT_EQ(GameSettingData::GetGatewayUrl(), "https://pond/idle/gateway");
}

TEST(GameSettingTest, StoresCdnUrls)
{
    Player player;
    LocalStorageKit storage;
    App::LocalStorage = &storage;
    GameSetting setting{.cdnUrl = "https://main", .cdnUrlFallback = "https://spare"};
    EXPECT_EQ(setting.GetCdnUrl(), "https://main");
    setting.SetCdnUrl("https://other");
    setting.SetCdnUrlFallback("https://last");
    GameSetting next{.cdnUrl = "https://main"};
    EXPECT_EQ(next.GetCdnUrl(), "https://other");
    EXPECT_EQ(next.GetCdnUrlFallback(), "https://last");
}

TEST(GameSettingTest, SetReplacesThePackageOfThatName)
{
    GameSetting setting;
    setting.SetDefaultPackagePlayMode({.packageName = "Pond", .generation = "1"});
    setting.SetDefaultPackagePlayMode({.packageName = "Lake"});
    setting.SetDefaultPackagePlayMode({.packageName = "Pond", .playMode = PlayMode::Host, .generation = "2"});
    EXPECT_EQ(setting.builtinPackageList.size(), 2u);
    EXPECT_EQ(setting.GetDefaultPackageElement("Pond")->generation, "2");
    EXPECT_FALSE(setting.HasDefaultPlayMode("Sea"));
}

} // namespace game
