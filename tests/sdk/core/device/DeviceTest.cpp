/*
 * Checks how device facts are found and judged: language, country and Android id, screen size,
 * network state, EEA membership and shortcut texts. Most tests set up a source, either the
 * engine's device or a fake service registered with PlatformServices, and then compare what the
 * static helpers answer. The engine's device is shared by the tests, so a test that changes its
 * language sets it back to "en" at the end. One test runs network polls on worker threads and
 * controls the order in which they finish.
 */
#include "engine/host/Device.h"
#include "SdkPlayer.h"
#include "engine/tasks/Threads.h"
#include "sdk/core/device/KivoShortcutItem.h"
#include "sdk/core/device/PlatformUtils.h"
#include "sdk/core/device/RegionUtils.h"
#include "sdk/core/start/PlatformServices.h"
#include <gtest/gtest.h>
#include <semaphore>
#include <thread>

namespace sdk
{
namespace
{

// Tests keep a shared pointer to the registered agent and change its fields later, which works
// because each call reads them anew.
struct FakeDeviceAgent : IDeviceAgent
{
    std::string id, country;
    KivoDeviceInfo GetDeviceInfo() override { return {.Model = "X1", .CountryCode = country}; }
    std::string GetAndroidId() override { return id; }
};

TEST(PlatformUtilsTest, FallsBackToTheEnginesDeviceInfo)
{
    SdkPlayer player;
    // The engine's tag is split at the hyphen: "pt-BR" gives the locale "pt_BR", the country "BR"
    // and the language "pt".
    engine::ThisDevice().language = "pt-BR";
    EXPECT_EQ(PlatformUtils::GetDeviceInfo().Local, "pt_BR");
    EXPECT_EQ(PlatformUtils::GetDeviceInfo().CountryCode, "BR");
    EXPECT_EQ(PlatformUtils::GetDeviceInfo().DeviceType, "desktop");
    // A null agent counts as no agent, so the engine's values still answer.
    PlatformServices::Register<IDeviceAgent>(nullptr);
    EXPECT_EQ(PlatformUtils::GetDeviceInfo().Language, "pt");
    EXPECT_EQ(PlatformUtils::GetDeviceInfo().TimeZone.size(), 8);
    engine::ThisDevice().language = "en";

    auto phone = std::make_shared<FakeDeviceAgent>();
    PlatformServices::Register<IDeviceAgent>(phone);
    EXPECT_EQ(PlatformUtils::GetDeviceInfo().CountryCode, ""); // unknown
    // The last id is returned, the others become empty. One has just 15 characters and one ends in
    // "g", which is no hex digit. Two others are 16 hex digits and still refused, so the form
    // alone isn't enough.
    for (const char* id : {"", "9774d56d682e549c", "00000000abcdef12", "a1B2c3D4e5F6071", "a1B2c3D4e5F6071g",
                           "a1B2c3D4e5F60718"})
    {
        phone->id = id;
        EXPECT_EQ(PlatformUtils::AndroidId(), std::string(id).ends_with("0718") ? id : "") << id;
    }
}

TEST(PlatformUtilsTest, ParsesAndroidDeviceInfo)
{
    // The text is split at "$" by position. The fourth field is ignored, and the device type
    // "android" is not in the text at all.
    const KivoDeviceInfo info = PlatformUtils::ParseDeviceInfo("acme$en$X1$skip$Asia/Tokyo$ja_JP$JP$14");
    EXPECT_EQ(info.Brand + info.Language + info.Model + info.TimeZone + info.Local + info.CountryCode +
                  info.OSVersion + info.DeviceType,
              "acmeenX1Asia/Tokyoja_JPJP14android");
    // The two trailing separators make eight fields, the last two empty, and that is accepted. The
    // next text has seven fields and throws.
    EXPECT_EQ(PlatformUtils::ParseDeviceInfo("a$b$c$d$e$f$$").CountryCode, "");
    EXPECT_THROW(PlatformUtils::ParseDeviceInfo("a$b$c$d$e$f$g"), std::invalid_argument);
}

TEST(DisplayMetricTest, DetectsTablets)
{
    // The diagonal in inches matters, not the pixels: 1080 x 2340 is about 2577 pixels across, so
    // 6.4 inches at 400 dpi. 1600 x 2560 is about 3019 pixels, which is 12.6 inches at 240 dpi but
    // 6.3 at 480.
    EXPECT_FALSE((DisplayMetric{{1080, 2340}, 400}.IsTablet()));
    EXPECT_FALSE((DisplayMetric{{1080, 2340}, 96}.IsTablet())); // 96 dpi, as on a desktop
    EXPECT_TRUE((DisplayMetric{{1600, 2560}, 240}.IsTablet()));
    EXPECT_FALSE((DisplayMetric{{1600, 2560}, 480}.IsTablet()));

    // The rule is set for phones, so the tablet in the last check may lie in landscape.
    const DisplayConstraint phonesStandUpright{.Mobile = DisplayConstraint::Portrait};
    EXPECT_TRUE(phonesStandUpright.Validate({{1080, 2340}, 400}));
    EXPECT_FALSE(phonesStandUpright.Validate({{2340, 1080}, 400}));
    EXPECT_TRUE(phonesStandUpright.Validate({{2560, 1600}, 240}));
}

TEST(NetworkUtilsTest, NameIsThatOfThePrimaryNetwork)
{
    using enum NetworkConnection;
    // Wifi wins over mobile, and mobile over ethernet. A VPN is a suffix to the network it runs
    // on, and stands by itself if there is no other.
    const std::pair<NetworkConnections, std::string> cases[]{{{}, "none"},
                                                             {{Mobile, Wifi}, "wifi"},
                                                             {{VPN, Wifi}, "wifi-vpn"},
                                                             {{VPN}, "vpn"},
                                                             {{Ethernet, Mobile}, "mobile"}};
    for (const auto& [networks, name] : cases)
        EXPECT_EQ(NetworkUtils::NameOf(networks), name);
    EXPECT_FALSE(NetworkUtils::IsValidNetwork(Bluetooth));
}

// The first poll begins without a network, and its answer comes last.
TEST(NetworkUtilsTest, LatestPollCounts)
{
    // The first poll blocks one worker until the second has been used, so two workers are needed
    // besides the main thread. An unknown count is reported as 0 and skips the test too.
    if (std::thread::hardware_concurrency() < 3)
        GTEST_SKIP() << "there is only one worker thread, so polls can't overtake each other";
    struct Monitor : INetworkConnectivityMonitor
    {
        std::atomic<int> polls = 0;
        // Starts at 0, so the first poll blocks in acquire() until the test releases it.
        std::binary_semaphore isSecondUsed{0};
        NetworkConnections GetNetConnectivity() override
        {
            if (++polls > 1)
                return {NetworkConnection::Wifi};
            isSecondUsed.acquire();
            return {};
        }
    };
    SdkPlayer player;
    auto monitor = std::make_shared<Monitor>();
    PlatformServices::Register<INetworkConnectivityMonitor>(monitor);
    // If frames waited for the workers, player.Wait() would hang on the blocked first poll.
    engine::SetFramesWaitForWorkers(false);
    NetworkUtils& networks = NetworkUtils::Instance();
    const engine::Task first = networks.RefreshConnectivityStatus();
    // The first poll must have taken number 1 before the second starts. Otherwise the second could
    // be the one that blocks, and the loop below would not end.
    while (monitor->polls == 0)
        std::this_thread::yield();
    const engine::Task second = networks.RefreshConnectivityStatus();
    while (second.Running())
        player.Wait(0.1f);
    EXPECT_TRUE(networks.IsNetworkConnected());
    // Now the older poll returns its empty answer, which must not replace the newer "wifi".
    monitor->isSecondUsed.release();
    while (first.Running())
        player.Wait(0.1f);
    EXPECT_TRUE(networks.IsNetworkConnected());
}

TEST(RegionUtilsTest, DetectsTheEeaByLocale)
{
    // The region is compared without regard to case, GB counts as well, and Greece is found under
    // both GR and EL.
    for (const char* language : {"de-DE", "en-gb", "el-GR", "el-EL"})
    {
        engine::ThisDevice().language = language;
        EXPECT_TRUE(RegionUtils::IsEea()) << language;
    }
    // "de" has no region, and the language alone doesn't place the device in the EEA.
    for (const char* language : {"en-US", "de", ""})
    {
        engine::ThisDevice().language = language;
        EXPECT_FALSE(RegionUtils::IsEea()) << language;
    }
    engine::ThisDevice().language = "en";
}

TEST(RegionUtilsTest, DeviceMayBeInAnotherCountryThanItsLocale)
{
    SdkPlayer player;
    auto phone = std::make_shared<FakeDeviceAgent>();
    // The agent's country comes before the locale's and is returned in upper case.
    phone->country = "de";
    PlatformServices::Register<IDeviceAgent>(phone);
    engine::ThisDevice().language = "en-US";
    EXPECT_EQ(RegionUtils::CountryCode(), "DE");
    EXPECT_TRUE(RegionUtils::IsEea());
    phone->country = ""; // a tablet without a SIM card
    EXPECT_EQ(RegionUtils::CountryCode(), "US");
    engine::ThisDevice().language = "en";
}

TEST(KivoShortcutItemTest, RejectsBlankTexts)
{
    // Without the optional argument UserInfo is absent, not an empty string.
    EXPECT_EQ(KivoShortcutItem("daily", "Today").UserInfo, std::nullopt);
    // Blank includes texts of nothing but spaces or line breaks.
    EXPECT_THROW(KivoShortcutItem(" ", ""), std::invalid_argument);
    EXPECT_THROW(KivoShortcutItem("daily", "\n"), std::invalid_argument);
    EXPECT_THROW(KivoShortcutIcon(KivoShortcutIconType::SystemImageName, ""), std::invalid_argument);
}

} // namespace
} // namespace sdk
