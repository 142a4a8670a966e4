#include "engine/host/Device.h"
#include "SdkPlayer.h"
#include "engine/host/Files.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/device/KivoShortcutItem.h"
#include "sdk/core/device/PlatformUtils.h"
#include "sdk/core/start/AdsProfile.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"
#include <gtest/gtest.h>

namespace sdk
{
namespace
{

struct FakeDeviceAgent : IDeviceAgent
{
    std::string id;
    KivoDeviceInfo GetDeviceInfo() override { return {.Model = "X1"}; }
    std::string GetAndroidId() override { return id; }
};

TEST(PlatformUtilsTest, FallsBackToTheEnginesDeviceInfo)
{
    SdkPlayer player;
    engine::ThisDevice().language = "pt-BR";
    EXPECT_EQ(PlatformUtils::GetDeviceInfo().Local, "pt_BR");
    EXPECT_EQ(PlatformUtils::GetDeviceInfo().CountryCode, "BR");
    EXPECT_EQ(PlatformUtils::GetDeviceInfo().DeviceType, "desktop");
    PlatformServices::Register<IDeviceAgent>(nullptr);
    EXPECT_EQ(PlatformUtils::GetDeviceInfo().Language, "pt");
    EXPECT_EQ(PlatformUtils::GetDeviceInfo().TimeZone.size(), 8);
    engine::ThisDevice().language = "en";

    auto phone = std::make_shared<FakeDeviceAgent>();
    PlatformServices::Register<IDeviceAgent>(phone);
    EXPECT_EQ(PlatformUtils::GetDeviceInfo().CountryCode, ""); // unknown
    for (const char* id : {"", "9774d56d682e549c", "00000000abcdef12", "a1B2c3D4e5F6071", "a1B2c3D4e5F6071g",
                           "a1B2c3D4e5F60718"})
    {
        phone->id = id;
        EXPECT_EQ(PlatformUtils::AndroidId(), std::string(id).ends_with("0718") ? id : "") << id;
    }
}

TEST(PlatformUtilsTest, ParsesAndroidDeviceInfo)
{
    const KivoDeviceInfo info = PlatformUtils::ParseDeviceInfo("acme$en$X1$skip$Asia/Tokyo$ja_JP$JP$14");
    EXPECT_EQ(info.Brand + info.Language + info.Model + info.TimeZone + info.Local + info.CountryCode +
                  info.OSVersion + info.DeviceType,
              "acmeenX1Asia/Tokyoja_JPJP14android");
    EXPECT_EQ(PlatformUtils::ParseDeviceInfo("a$b$c$d$e$f$$").CountryCode, "");
    EXPECT_THROW(PlatformUtils::ParseDeviceInfo("a$b$c$d$e$f$g"), std::invalid_argument);
}

TEST(DisplayMetricTest, DetectsTablets)
{
    EXPECT_FALSE((DisplayMetric{{1080, 2340}, 400}.IsTablet()));
    EXPECT_FALSE((DisplayMetric{{1080, 2340}, 96}.IsTablet())); // 96 dpi, as on a desktop
    EXPECT_TRUE((DisplayMetric{{1600, 2560}, 240}.IsTablet()));
    EXPECT_FALSE((DisplayMetric{{1600, 2560}, 480}.IsTablet()));

    const DisplayConstraint phonesStandUpright{.Mobile = DisplayConstraint::Portrait};
    EXPECT_TRUE(phonesStandUpright.Validate({{1080, 2340}, 400}));
    EXPECT_FALSE(phonesStandUpright.Validate({{2340, 1080}, 400}));
    EXPECT_TRUE(phonesStandUpright.Validate({{2560, 1600}, 240}));
}

TEST(NetworkUtilsTest, NameIsThatOfThePrimaryNetwork)
{
    using enum NetworkConnection;
    const std::pair<NetworkConnections, std::string> cases[]{{{}, "none"},
                                                             {{Mobile, Wifi}, "wifi"},
                                                             {{VPN, Wifi}, "wifi-vpn"},
                                                             {{VPN}, "vpn"},
                                                             {{Ethernet, Mobile}, "mobile"}};
    for (const auto& [networks, name] : cases)
        EXPECT_EQ(NetworkUtils::NameOf(networks), name);
    EXPECT_FALSE(NetworkUtils::IsValidNetwork(Bluetooth));
}

// Fetches at most once an hour, however often the network reconnects.
TEST(RemoteConfigTest, FetchesAgainWhenTheNetworkReturns)
{
    struct Service : IRemoteConfigService, engine::Service
    {
        int asked = 0;
        engine::Future<std::optional<std::string>> Fetch(float, float) override
        {
            ++asked;
            co_await engine::Seconds(1);
            co_return R"({"a": 2, "b": "x", "half": 0.5})";
        }
    };
    SdkPlayer player;
    auto service = std::make_shared<Service>();
    auto monitor = std::make_shared<FakeConnectivityMonitor>();
    PlatformServices::Register<IRemoteConfigService>(service);
    PlatformServices::Register<INetworkConnectivityMonitor>(monitor);
    NetworkUtils::Instance().Initialize();
    RemoteConfigManager& config = RemoteConfigManager::Instance();
    config.Prepare();
    config.Initialize();
    EXPECT_EQ(config.FetchAndActivate().Result(), false); // a fetch is already running
    auto reconnect = [&] {
        monitor->networks = {};
        player.Wait(11);
        monitor->networks = {NetworkConnection::Wifi};
        player.Wait(11);
    };
    reconnect();
    reconnect();
    EXPECT_EQ(service->asked, 2);
    player.Wait(3600);
    reconnect();
    EXPECT_EQ(service->asked, 3);

    config.RegisterRuntimeDefaultValue("b", "true");
    config.RegisterRuntimeDefaultValue("c", "7");
    EXPECT_EQ(config.GetLong("a", 0), 2);
    EXPECT_EQ(config.GetDouble("half", 0), 0.5);
    EXPECT_TRUE(config.GetBool("b", false)); // the fetched value is no bool
    EXPECT_EQ(config.GetLong("c", 0), 7);
    config.ClearRuntimeDefaultValue("c");
    EXPECT_EQ(config.GetLong("c", 1), 1);
    EXPECT_EQ(config.AllData()["a [Remote]"], "2");
}

struct Prices
{
    int hint = 5, undo = 6;
    void Fields(auto& field) { field("hint", hint), field("undo", undo); }
    friend bool operator==(const Prices&, const Prices&) = default;
};

TEST(RemoteConfigTest, InvalidRecordsGiveTheDefault)
{
    SdkPlayer player;
    AppEnv env;
    env.AppSpec.RemoteConfigDefaults["prices"] = {R"({"hint": 1, "undo": 2})"};
    KivoSdk::SetAppEnv(env);
    RemoteConfigManager& config = RemoteConfigManager::Instance();
    auto fetch = [&](const std::string& text) {
        engine::Files::Write(player.folder.path + "/remote_config.json", text);
        config.ForceFetch();
        return config.GetObject<Prices>("prices");
    };
    EXPECT_EQ(fetch(R"({"prices": {"hint": 3}})"), (Prices{3, 6}));
    EXPECT_EQ(fetch(R"({"prices": {"hint": "cheap", "undo": 3}})"), (Prices{1, 2}));
    config.RegisterRuntimeDefaultValue("prices", R"({"hint": 9})");
    EXPECT_EQ(fetch(R"({"prices": {"hint": 3}})"), (Prices{9, 6}));
}

TEST(RemoteConfigTest, FetchTimesOut)
{
    struct Silent : IRemoteConfigService, engine::Service
    {
        int asked = 0;
        engine::Future<std::optional<std::string>> Fetch(float, float) override
        {
            ++asked;
            return {};
        }
    };
    SdkPlayer player;
    auto service = std::make_shared<Silent>();
    PlatformServices::Register<IRemoteConfigService>(service);
    for (int asked : {1, 2})
    {
        RemoteConfigManager::Instance().ForceFetch();
        player.Wait(22);
        EXPECT_EQ(service->asked, asked);
    }
}

TEST(KivoShortcutItemTest, RejectsBlankTexts)
{
    EXPECT_EQ(KivoShortcutItem("daily", "Today").UserInfo, std::nullopt);
    EXPECT_THROW(KivoShortcutItem(" ", ""), std::invalid_argument);
    EXPECT_THROW(KivoShortcutItem("daily", "\n"), std::invalid_argument);
    EXPECT_THROW(KivoShortcutIcon(KivoShortcutIconType::SystemImageName, ""), std::invalid_argument);
}

TEST(AdsProfileTest, SkipsBiddersWithoutAnId)
{
    const AdsProfile profile = AdsProfile().SetClientBidderProfiles({{.Id = " "}, {.Id = "a"}});
    ASSERT_EQ(profile.ClientBidderProfiles.size(), 1);
    EXPECT_EQ(profile.ClientBidderProfiles[0].Id, "a");
}

} // namespace
} // namespace sdk
