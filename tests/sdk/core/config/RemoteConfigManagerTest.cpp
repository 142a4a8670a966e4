/*
 * Checks when RemoteConfigManager fetches and which value a getter returns, with fake services
 * registered in PlatformServices. The first test counts fetches while the network drops and
 * returns, then reads single values; the second reads a whole record; the third has a service that
 * never answers. The fakes are registered before the manager is used, and player.Wait lets the
 * time pass.
 */
#include "sdk/core/config/RemoteConfigManager.h"

#include "SdkPlayer.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"
#include <gtest/gtest.h>

namespace sdk
{
namespace
{

// Fetches at most once an hour, however often the network reconnects.
TEST(RemoteConfigManagerTest, FetchesAgainWhenTheNetworkReturns)
{
    struct Service : IRemoteConfigService, engine::Service
    {
        int fetches = 0;
        KivoMap signals;
        void SetCustomSignals(const KivoMap& given) override { signals = given; }
        engine::Future<std::optional<std::string>> Fetch(float, float) override
        {
            ++fetches;
            // The fetch takes a second, so FetchAndActivate, called before a frame has run, finds
            // it under way and returns false.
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
    EXPECT_EQ(service->signals["app_build"], KivoValue(1));
    EXPECT_EQ(service->signals["sdk_build"], KivoValue(261003));
    EXPECT_GT(service->signals["device_memory_mb"].ToInt(), 100);
    EXPECT_NE(service->signals["os_version"].ToText(), "");
    EXPECT_EQ(config.FetchAndActivate().Result(), false); // a fetch is already running
    auto reconnect = [&] {
        monitor->networks = {};
        player.Wait(11);
        monitor->networks = {NetworkConnection::Wifi};
        player.Wait(11);
    };
    reconnect();
    reconnect();
    // The two reconnects lie within one hour, so together they may add just one fetch to the one
    // from the start.
    EXPECT_EQ(service->fetches, 2);
    player.Wait(3600);
    reconnect();
    EXPECT_EQ(service->fetches, 3);

    config.RegisterRuntimeDefaultValue("b", "true");
    config.RegisterRuntimeDefaultValue("c", "7");
    EXPECT_EQ(config.GetLong("a", 0), 2);
    EXPECT_EQ(config.GetDouble("half", 0), 0.5);
    EXPECT_TRUE(config.GetBool("b", false)); // the fetched value is no bool
    // c was not fetched, so its runtime default counts. Once that is cleared, the caller's own
    // default, 1, is left.
    EXPECT_EQ(config.GetLong("c", 0), 7);
    config.ClearRuntimeDefaultValue("c");
    EXPECT_EQ(config.GetLong("c", 1), 1);
    EXPECT_EQ(config.AllData()["a [Remote]"], "2");
}

struct Prices
{
    int hint = 5, undo = 6;
    // Names the members for whatever reads the record. One that is missing in the text keeps its
    // initializer, like undo = 6 for a fetched {"hint": 3}.
    void Fields(auto& field) { field("hint", hint), field("undo", undo); }
    friend bool operator==(const Prices&, const Prices&) = default;
};

TEST(RemoteConfigManagerTest, InvalidRecordsGiveTheDefault)
{
    SdkPlayer player;
    AppEnv env;
    env.AppSpec.RemoteConfigDefaults["prices"] = {R"({"hint": 1, "undo": 2})"};
    KivoSdk::SetAppEnv(env);
    RemoteConfigManager& config = RemoteConfigManager::Instance();
    auto fetch = [&](const std::string& text) {
        player.FetchConfig(text);
        return config.GetObject<Prices>("prices");
    };
    EXPECT_EQ(fetch(R"({"prices": {"hint": 3}})"), (Prices{3, 6}));
    // One field of the wrong type spoils the whole record: undo is 2 from RemoteConfigDefaults,
    // not the fetched 3.
    EXPECT_EQ(fetch(R"({"prices": {"hint": "cheap", "undo": 3}})"), (Prices{1, 2}));
    config.RegisterRuntimeDefaultValue("prices", R"({"hint": 9})");
    EXPECT_EQ(fetch(R"({"prices": {"hint": 3}})"), (Prices{9, 6}));
}

TEST(RemoteConfigManagerTest, FetchTimesOut)
{
    struct Silent : IRemoteConfigService, engine::Service
    {
        int fetches = 0;
        engine::Future<std::optional<std::string>> Fetch(float, float) override
        {
            ++fetches;
            // An empty future that nobody completes, so the fetch can end only by the manager's
            // timeout.
            return {};
        }
    };
    SdkPlayer player;
    auto service = std::make_shared<Silent>();
    auto monitor = std::make_shared<FakeConnectivityMonitor>();
    PlatformServices::Register<IRemoteConfigService>(service);
    PlatformServices::Register<INetworkConnectivityMonitor>(monitor);
    int crashes = 0;
    KivoSdk::Crashes().Connect(service.get(), [&] { ++crashes; });
    // 22 s are enough for the timeout, which is reported through Crashes. The second round shows
    // that a fetch that timed out doesn't block the next one.
    for (int fetches : {1, 2})
    {
        RemoteConfigManager::Instance().ForceFetch();
        player.Wait(22);
        EXPECT_EQ(service->fetches, fetches);
        EXPECT_EQ(crashes, fetches);
    }

    monitor->networks = {};
    NetworkUtils::Instance().Initialize();
    RemoteConfigManager::Instance().Initialize();
    player.Wait(12);
    monitor->networks = {NetworkConnection::Wifi};
    player.Wait(18);
    // In the 30 s after Initialize one fetch has been added; the next follows within 5 s, without
    // a call from the test.
    EXPECT_EQ(service->fetches, 3);
    player.Wait(5);
    EXPECT_EQ(service->fetches, 4) << "the network is back";
}

} // namespace
} // namespace sdk
