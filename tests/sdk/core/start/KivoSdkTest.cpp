#include "sdk/core/start/KivoSdk.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/host/Preferences.h"
#include "engine/tasks/Clock.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "phone/RegisterServices.h"
#include "sdk/core/account/AccountDataStore.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/start/LaunchArgsService.h"
#include "sdk/core/storage/AppVersion.h"
#include "sdk/core/storage/KivoSettings.h"
#include <gtest/gtest.h>

namespace sdk
{

using engine::Task;

namespace
{
std::string eventLog;

class Package : public KivoPackage
{
public:
    using KivoPackage::KivoPackage;

private:
    Task Initialize() override
    {
        co_await engine::NextFrame();
        eventLog += Name + " ";
        if (Name == "shop" && eventLog.find("shop") == eventLog.rfind("shop"))
            throw std::runtime_error("no catalog"); // at the first time
    }
    Task InitializeAsync() override
    {
        eventLog += Name + "! ";
        co_await engine::NextFrame();
        if (Name == "unlucky")
            throw std::runtime_error("no network");
    }
    Task SwitchSession(std::string oldToken, std::string newToken) override
    {
        eventLog += Name + ":" + oldToken + "->" + newToken + " ";
        return {};
    }
    Task ClearAccountData() override
    {
        eventLog += Name + ":cleared ";
        return {};
    }
};

struct Monitor : IKivoSdkProtocol, ICrashMonitor
{
    bool hasType = false; // the last exception was a range_error

    ICrashMonitor* CrashMonitor() override { return this; }
    void OnCrashCaptured(const CrashRecord& record) override
    {
        eventLog += "(" + record.Message + ") ";
        hasType = dynamic_cast<const std::range_error*>(record.Cause);
        throw std::runtime_error("broken, too");
    }
};

struct KivoSdkTest : testing::Test
{
    engine::Player player;
    engine::TemporaryFolder folder;
    const std::string remote = folder.path + "/remote_config.json";

    KivoSdkTest()
    {
        eventLog.clear();
        engine::ThisDevice().dataFolder = folder.path;
        engine::Preferences::Load();
    }
    ~KivoSdkTest()
    {
        engine::ThisDevice().dataFolder.clear();
        engine::ThisDevice().language = "en";
    }

    static void Start(AppEnv env = {})
    {
        phone::RegisterServices();
        env.AppSpec.RemoteConfigDefaults = {{"tile_config", {R"({"theme":1})"}}, {"bads_config", {"{}"}}};
        KivoSdk::Initialize(std::move(env));
    }

    static std::string Theme() { return RemoteConfigManager::Instance().GetString("tile_config", "none"); }
    static RemoteConfigLastFetchStatus LastFetch()
    {
        return RemoteConfigManager::Instance().ObserveConfigGetter().Get().LastFetchStatus;
    }
};
} // namespace

TEST_F(KivoSdkTest, InitializesPackagesByPriority)
{
    auto make = [](const char* name, int priority, KivoPackage::Packages children = {}) {
        return std::make_shared<Package>(name, std::move(children), priority);
    };
    auto root = std::make_shared<KivoRoot>(
        KivoPackage::Packages{make("five", 5), make("ten", 10, {make("child", 0)}), make("one", 1)});
    Start({.Root = root});
    const Task second = KivoSdk::Initialize({});
    EXPECT_FALSE(KivoSdk::ObservableInitialized().Get() || second.Done());
    player.Wait(0.1f);
    EXPECT_TRUE(second.Done());
    EXPECT_EQ(eventLog, "ten child five one ten! child! five! one! ");
    EXPECT_TRUE(KivoSdk::ObservableInitialized().Get());
    EXPECT_EQ(root->ObtainPackage<Package>()->Name, "five");
}

TEST_F(KivoSdkTest, PackagesFollowTheAccount)
{
    const KivoPackage::Packages none;
    Package shop("shop",
                 {std::make_shared<Package>("coins", none, 1), std::make_shared<Package>("gems", none, 2)});
    shop.DispatchSwitchSession("a", "b");
    shop.DispatchClearAccountData();
    EXPECT_EQ(eventLog, "shop:a->b coins:a->b gems:a->b shop:cleared coins:cleared gems:cleared ");
}

// Starts the SDK until that succeeds.
Task StartAgainAndAgain(AppEnv env)
{
    for (;;)
        try
        {
            co_await KivoSdk::Initialize(env);
            eventLog += "(started) ";
            co_return;
        }
        catch (const std::exception& error)
        {
            eventLog += "(" + std::string(error.what()) + ") ";
            EXPECT_FALSE(KivoSdk::ObservableInitialized().Get());
        }
}

TEST_F(KivoSdkTest, NextStartGoesOnWithThePackageThatHasFailed)
{
    struct App : Monitor, IAnalyticsDelegate
    {
        IAnalyticsDelegate* AnalyticsDelegate() override { return this; }
        std::vector<std::shared_ptr<AnalyticsTransmitter>> CustomTransmitters() override
        {
            eventLog += "analytics ";
            return {};
        }
    };
    auto make = [](const char* name, KivoPackage::Packages children = {}) {
        return std::make_shared<Package>(name, std::move(children));
    };
    const KivoPackage::Packages packages{make("unlucky"), make("shop", {make("child")}), make("last")};
    phone::RegisterServices();
    StartAgainAndAgain({.Protocol = std::make_shared<App>(), .Root = std::make_shared<KivoRoot>(packages)});
    StartAgainAndAgain({});
    player.Wait(0.2f);
    EXPECT_EQ(eventLog, "analytics unlucky shop (no catalog) (no catalog) shop child last "
                        "unlucky! shop! child! last! (started) (started) "
                        "(Initialization of package unlucky failed) ");
    EXPECT_TRUE(KivoSdk::ObservableInitialized().Get());
    EXPECT_EQ(player.Errors().size(), 1);
}

TEST_F(KivoSdkTest, MigratesDataBeforeItIsRead)
{
    struct App : IKivoSdkProtocol, IMigrationDelegate
    {
        IMigrationDelegate* MigrationDelegate() override { return this; }
        std::vector<std::function<Task()>> Migrators() override { return {Fail, Migrate}; }

        static Task Fail() { throw std::runtime_error("nothing to migrate"); }
        static Task Migrate()
        {
            co_await engine::NextFrame();
            AppProperty::Set(PropertyKey::Setting("first_install_version"), "0.3-1");
        }
    };
    Start({.Protocol = std::make_shared<App>()});
    player.Wait(0.1f);
    EXPECT_EQ(KivoSettings::Instance().FirstInstallVersion.Get(), "0.3-1");
}

// All callbacks of this app throw.
struct BrokenApp : IKivoSdkProtocol, IAccountAuthDelegate, IAdsSpecDelegate, IAnalyticsDelegate
{
    static std::runtime_error Error() { return std::runtime_error("broken"); }

    IAccountAuthDelegate* AccountAuthDelegate() override { return this; }
    IAdsSpecDelegate* AdsSpecDelegate() override { return this; }
    IAnalyticsDelegate* AnalyticsDelegate() override { return this; }
    void OnAnonymousLogin(const KivoUser&) override { throw Error(); }
    std::shared_ptr<KivoAdsSdk> BuildAdsSdk() override { throw Error(); }
    std::vector<std::shared_ptr<AnalyticsTransmitter>> CustomTransmitters() override { throw Error(); }
    void BuildAnalyticsConfig(AnalyticsConfig& config) override
    {
        config.cap.clear();
        throw Error();
    }
};

TEST_F(KivoSdkTest, StartsDespiteErrorsOfTheApp)
{
    engine::Files::Write(remote, R"({"analytics_config": {"cap": ["kivo"]}})");
    Start({.Protocol = std::make_shared<BrokenApp>()});
    player.Wait(1);
    EXPECT_EQ(AccountDataStore::Instance().Status.Get(), AccountDataStatus::Initialized);
    EXPECT_EQ(KivoAnalytics::Instance().Capabilities(), AnalyticsCapabilities{AnalyticsCapabilities::Kivo});
}

TEST_F(KivoSdkTest, MissingAppSpecGivesDefaults)
{
    EXPECT_FALSE(KivoSpecFactory::Create("Main"));
    EXPECT_EQ(player.Errors().size(), 1);
    std::optional<AppSpec> app = KivoSpecFactory::Create("main"); // defaults, as there are no assets
    EXPECT_EQ(player.Errors().size(), 1);
    EXPECT_EQ(app->Deployment.LogFileCount, 7);
}

TEST_F(KivoSdkTest, ServicesCanBeUsedBeforeInitialize)
{
    EXPECT_EQ(Theme(), "none");
    EXPECT_EQ(KivoSdk::Details().EmailUrl, "");
    EXPECT_FALSE(AdsManager::Instance().IsInitialized());
    KivoAnalytics::Instance().LogEvent("early");
    AppProperty::Set(PropertyKey::General("early"), 1);
}

TEST_F(KivoSdkTest, FetchedConfigOverridesTheDefaults)
{
    Start();
    EXPECT_EQ(Theme(), R"({"theme":1})");
    EXPECT_EQ(LastFetch(), RemoteConfigLastFetchStatus::Pending);

    engine::Files::Write(remote, R"({"tile_config": {"theme": 2, "new": [1]}, "bads_config": null})");
    RemoteConfigManager::Instance().ForceFetch();
    EXPECT_EQ(Theme(), R"({"theme":2,"new":[1]})");
    EXPECT_EQ(RemoteConfigManager::Instance().GetString("bads_config", ""), "{}");
    EXPECT_EQ(LastFetch(), RemoteConfigLastFetchStatus::Success);

    engine::Files::Write(remote, R"({"tile_config": {"theme": 3)");
    RemoteConfigManager::Instance().ForceFetch();
    EXPECT_EQ(Theme(), R"({"theme":2,"new":[1]})");
    EXPECT_EQ(LastFetch(), RemoteConfigLastFetchStatus::Failure);
}

TEST_F(KivoSdkTest, FetchedConfigIsCachedForLaterRuns)
{
    engine::Files::Write(remote, R"({"tile_config": {"theme": 2}})");
    Start();
    engine::Files::Remove(remote);
    const struct
    {
        std::string kept, theme;
    } cases[]{{R"({"tile_config": {"theme": 2}})", R"({"theme":2})"},
              {R"({"tile_config": {"the)", R"({"theme":1})"},
              {"", R"({"theme":1})"}};
    const std::string file = folder.path + "/fetched_config.json";
    EXPECT_EQ(engine::Files::Read(file), cases[0].kept);
    for (const auto& [kept, theme] : cases)
    {
        engine::Files::Write(file, kept);
        engine::Player next;
        Start();
        EXPECT_EQ(Theme(), theme) << kept;
        EXPECT_EQ(LastFetch(), RemoteConfigLastFetchStatus::Pending);
    }
}

TEST_F(KivoSdkTest, DeviceIdIsKept)
{
    auto id = [] { return AccountDataStore::Instance().CurrentDevice.DeviceId; };
    engine::Preferences::Set("kivo@device_id", "from before there was a database");
    Start();
    EXPECT_EQ(id(), "from before there was a database");
    engine::Preferences::Remove("kivo@device_id");
    engine::Player next;
    Start();
    EXPECT_EQ(id(), "from before there was a database");
}

TEST_F(KivoSdkTest, TracksInstalledVersionsAndLifetimeDays)
{
    Start();
    EXPECT_EQ(KivoSettings::Instance().FirstInstallVersion.Get(), "1.0.0-1");
    EXPECT_EQ(KivoSettings::Instance().LifetimeDays, 0);
    AppProperty::Set(PropertyKey::General("latest_install_version"), "0.9-7"); // an earlier version
    engine::Player next;
    engine::Clock::SetUnixMs(engine::Clock::UnixMs() + 86'400'000);
    Start();
    EXPECT_EQ(KivoSettings::Instance().LifetimeDays, 1);
    EXPECT_EQ(AppProperty::Get(PropertyKey::General("prev_install_version"), ""), "0.9-7");
    EXPECT_EQ(AppProperty::Get(PropertyKey::General("previous_installed_version"), ""), "1.0.0-1|1.0.0-1");

    for (auto [text, means] : {std::pair("2.3.1-45", "2.3.1-45"), {"2.3.1\n", "2.3.1-1"}, {"-7", "1.0.0-7"}})
        EXPECT_EQ(AppVersion::Parse(text).ToText(), means);
}

TEST_F(KivoSdkTest, IdleAppRunsFewFrames)
{
    constexpr int Hour = 3600;
    Start();
    player.Wait(10);
    int frames = 0;
    for (double end = engine::Clock::Real() + Hour; engine::Clock::Real() < end; ++frames)
        engine::Scene::Frame(engine::Scene::SecondsToNextTimer());
    EXPECT_LT(frames, Hour / 4);
}

TEST_F(KivoSdkTest, LogStartsOnceAlsoAfterSetAppEnv)
{
    KivoSdk::SetAppEnv({{.AppName = "shop"}});
    Start();
    Start();
    EXPECT_EQ(Log::DumpRecords("LaunchArgsService").size(), 1u);
}

TEST_F(KivoSdkTest, CrashReportsContainNoSecrets)
{
    auto monitor = std::make_shared<Monitor>();
    KivoSdk::SetAppEnv({.Protocol = monitor});
    std::string cause;
    engine::Service reporter;
    KivoSdk::Crashes().Connect(&reporter, [&](const CrashRecord& record) { cause = record.Cause->what(); });
    const std::range_error error("no route to https://ann:frog@pond.example");
    KivoSdk::CrashCaptured({"Shop", "/buy?token=frog failed", &error, LogLevel::None});
    EXPECT_EQ(eventLog, "(/buy?token=*** failed) ");
    EXPECT_TRUE(monitor->hasType);
    EXPECT_EQ(cause, "no route to https://***@pond.example");
    EXPECT_EQ(Log::DumpRecords("Shop").back().level, LogLevel::Warning);
}

TEST_F(KivoSdkTest, DebugArgumentTurnsOnDebugMode)
{
    struct
    {
        const char *argument, *means;
    } cases[]{{"TRUE", "True"}, {"1", "True"},   {"False", "False"},
              {"0", "False"},   {"yes", "none"}, {"", "none"}};
    for (auto [argument, means] : cases)
    {
        LaunchArgsService::Bundle() = {{"kivo_debug", argument}};
        auto value = LaunchArgsService::GetBool("kivo_debug");
        EXPECT_EQ(value ? engine::ToText(*value) : "none", means) << argument;
    }

    LaunchArgsService::Bundle() = {
        {"kivo_debug", "true"}, {"link", "pond://open?token=frog"}, {"token", "frog"}};
    Start();
    EXPECT_TRUE(KivoSettings::Instance().DebugMode.Get());
    EXPECT_EQ(Log::DumpRecords("LaunchArgsService").front().message,
              "Cached launch args: {kivo_debug=true, link=pond://open?token=***, token=***}");
    engine::Player next; // after a restart it is still on
    Start();
    EXPECT_TRUE(KivoSettings::Instance().DebugMode.Get());
}

} // namespace sdk
