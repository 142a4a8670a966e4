/*
 * Checks the start of the SDK and the services around it: packages, remote config, launch
 * arguments, device id, analytics log and region. Every test gets a data folder of its own, in
 * which it writes the files that the services read. Packages and the crash monitor append to one
 * shared text, so the order of a start can be compared as a whole. A second engine::Player within
 * a test stands for the next run of the program, which finds the files that the first one left.
 */
#include "sdk/core/start/KivoSdk.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/host/Preferences.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "sdk/core/account/AccountDataStore.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/device/RegionUtils.h"
#include "sdk/core/start/LaunchArgsService.h"
#include "sdk/core/storage/KivoSettings.h"
#include <gtest/gtest.h>

namespace sdk
{

using engine::Task;

namespace
{
// Global because both Package and Monitor write to it; the fixture clears it before each test.
std::string said;

class Package : public KivoPackage
{
public:
    using KivoPackage::KivoPackage;

private:
    Task Initialize() override
    {
        // Suspends the start for a frame, so the test can see that the SDK doesn't count as
        // initialized before its packages are done.
        co_await engine::NextFrame();
        said += Name + " ";
        if (Name == "broken")
            throw std::runtime_error("no network");
    }
    // Not a coroutine: it writes at the moment of the call and returns a task with nothing left to
    // do. The exclamation mark tells this phase from the first.
    Task InitializeAsync() override
    {
        said += Name + "! ";
        return {};
    }
};

struct Monitor : IKivoSdkProtocol, ICrashMonitor
{
    ICrashMonitor* CrashMonitor() override { return this; }
    void OnCrashCaptured(const CrashRecord& record) override
    {
        said += "(" + record.Message + ") ";
        // The monitor itself fails after taking its note, so the start has to survive an error
        // within the error handling as well.
        throw std::runtime_error("broken, too");
    }
};

struct KivoSdkTest : testing::Test
{
    engine::Player player;
    engine::TemporaryFolder folder;
    // Plays the server: a fetch reads this file, and if it is missing or damaged the fetch fails.
    // It must be declared after folder, whose path it uses.
    const std::string remote = folder.path + "/remote_config.json";

    KivoSdkTest()
    {
        said.clear();
        // The folder must be set before the preferences are loaded, or they would come from
        // elsewhere.
        engine::ThisDevice().dataFolder = folder.path;
        engine::Preferences::Load();
    }
    ~KivoSdkTest()
    {
        // The device outlives the test, so its folder and the language that a test may have
        // changed are reset for the next one.
        engine::ThisDevice().dataFolder.clear();
        engine::ThisDevice().language = "en";
    }

    // Sets the same two defaults for every start, replacing any that the given environment has.
    static void Start(AppEnv env = {})
    {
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

// Higher priorities come first, whatever the order in the list. A child follows its parent
// directly, so "child" with 0 still precedes "five" with 5. The second phase begins only when the
// first has gone through all packages.
TEST_F(KivoSdkTest, PackagesStartByPriorityBeforeTheSdkIsInitialized)
{
    auto make = [](const char* name, int priority, KivoPackage::Packages children = {}) {
        return std::make_shared<Package>(name, std::move(children), priority);
    };
    auto root = std::make_shared<KivoRoot>(
        KivoPackage::Packages{make("five", 5), make("ten", 10, {make("child", 0)}), make("one", 1)});
    Start({.Root = root});
    EXPECT_FALSE(KivoSdk::ObservableInitialized().Get());
    player.Wait(0.1f);
    EXPECT_EQ(said, "ten child five one ten! child! five! one! ");
    EXPECT_TRUE(KivoSdk::ObservableInitialized().Get());
    // Several packages have this type; the lookup returns the first in the order of the start, not
    // "five", which was passed first.
    EXPECT_EQ(root->ObtainPackage<Package>()->Name, "ten");
}

// The package throws in its first phase. The crash monitor hears of it, the second phase runs
// nevertheless, and the SDK still ends up initialized.
TEST_F(KivoSdkTest, AStepThatFailsDoesNotStopTheStart)
{
    auto broken = std::make_shared<Package>("broken");
    Start({.Protocol = std::make_shared<Monitor>(),
           .Root = std::make_shared<KivoRoot>(KivoPackage::Packages{broken})});
    player.Wait(0.1f);
    EXPECT_EQ(said, "broken (KivoRoot.DispatchSyncInitialize failed) broken! ");
    EXPECT_TRUE(KivoSdk::ObservableInitialized().Get());
    EXPECT_EQ(player.Errors().size(), 1);
}

// Names are case-sensitive: "Main" gives no spec but an error. "main" gives one with the usual
// values, although it has no assets to read.
TEST_F(KivoSdkTest, AnAppThatSaysNothingOfItselfGetsWhatIsUsual)
{
    EXPECT_FALSE(KivoSpecFactory::Create("Main"));
    EXPECT_EQ(player.Errors().size(), 1);
    std::optional<AppSpec> app = KivoSpecFactory::Create("main"); // there are no assets here
    EXPECT_EQ(player.Errors().size(), 1);
    EXPECT_EQ(app->Deployment.LogFileCount, 7);
}

// Services may be used before the SDK starts. They answer with the given fallback, an empty value
// or false, and logging an event does no harm.
TEST_F(KivoSdkTest, AllAnswerBeforeTheStart)
{
    EXPECT_EQ(Theme(), "none");
    EXPECT_EQ(KivoSdk::Details().EmailUrl, "");
    EXPECT_FALSE(AdsManager::Instance().IsInitialized());
    KivoAnalytics::Instance().LogEvent("early");
}

TEST_F(KivoSdkTest, WhatIsFetchedCoversTheDefaults)
{
    Start();
    EXPECT_EQ(Theme(), R"({"theme":1})");
    EXPECT_EQ(LastFetch(), RemoteConfigLastFetchStatus::Failure);

    // A fetched value replaces the default as a whole, while null counts as no value, so
    // "bads_config" keeps its default.
    engine::Files::Write(remote, R"({"tile_config": {"theme": 2, "new": [1]}, "bads_config": null})");
    RemoteConfigManager::Instance().ForceFetch();
    EXPECT_EQ(Theme(), R"({"theme":2,"new":[1]})");
    EXPECT_EQ(RemoteConfigManager::Instance().GetString("bads_config", ""), "{}");
    EXPECT_EQ(LastFetch(), RemoteConfigLastFetchStatus::Success);

    // The closing braces are missing. Such a fetch is reported as failed and the values of the
    // last good one stay.
    engine::Files::Write(remote, R"({"tile_config": {"theme": 3)");
    RemoteConfigManager::Instance().ForceFetch();
    EXPECT_EQ(Theme(), R"({"theme":2,"new":[1]})");
    EXPECT_EQ(LastFetch(), RemoteConfigLastFetchStatus::Failure);
}

// A successful fetch is also saved to a file. With the remote file gone, later starts use that
// copy if it can be read and otherwise the defaults, as the cut-off and the empty copy show.
TEST_F(KivoSdkTest, WhatWasFetchedHoldsWithoutANetwork)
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
        // Each round needs a new run, since the copy is read at the start. The status is a failure
        // even when the copy helps, as it speaks only of the fetch.
        engine::Player next;
        Start();
        EXPECT_EQ(Theme(), theme) << kept;
        EXPECT_EQ(LastFetch(), RemoteConfigLastFetchStatus::Failure);
    }
}

// The id must come from the data folder the second time, or the new run would have made another.
TEST_F(KivoSdkTest, TheDeviceKeepsItsId)
{
    Start();
    std::string id = AccountDataStore::Instance().DeviceId;
    EXPECT_EQ(id.size(), 36);
    engine::Player next;
    Start();
    EXPECT_EQ(AccountDataStore::Instance().DeviceId, id);
}

TEST_F(KivoSdkTest, DebugModeIsTurnedOnWhenTheProgramIsStarted)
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
        // Tells an argument that means false from one that can't be understood, which gives no
        // value at all.
        EXPECT_EQ(value ? engine::ToText(*value) : "none", means) << argument;
    }

    LaunchArgsService::Bundle() = {{"kivo_debug", "true"}};
    EXPECT_TRUE(KivoSettings::Instance().DebugMode.Get());
    engine::Player next; // it stays on
    EXPECT_TRUE(KivoSettings::Instance().DebugMode.Get());
}

TEST_F(KivoSdkTest, AnalyticsWritesALineForEverything)
{
    KivoAnalytics& analytics = KivoAnalytics::Instance();
    analytics.LogEvent("level_start", {{"level", 2}, {"item", "a \"b\"\n"}});
    analytics.SetUserProperty("b_play", "3");
    analytics.LogException(std::runtime_error("two\nlines"));
    std::string lines = engine::Files::Read(folder.path + "/logs/analytics.log").value_or("");
    std::string texts;
    for (size_t begin = 0, end; (end = lines.find('\n', begin)) != std::string::npos; begin = end + 1)
        texts += lines.substr(begin + 16, end - begin - 15); // without the time
    EXPECT_EQ(texts, R"([EVENT] <FMK---> level_start {"level":2,"item":"a \"b\"\n"}
[PROPS] b_play=3
[EXCEPTION] two lines
)");
}

// The region decides, not the language: "de" alone doesn't count. Case doesn't matter, the United
// Kingdom is included, and Greece is known by both GR and EL.
TEST_F(KivoSdkTest, KnowsWhereTheRulesOfEuropeHold)
{
    for (const char* language : {"de-DE", "en-gb", "el-GR", "el-EL"})
    {
        engine::ThisDevice().language = language;
        EXPECT_TRUE(RegionUtils::IsEea()) << language;
    }
    for (const char* language : {"en-US", "de", ""})
    {
        engine::ThisDevice().language = language;
        EXPECT_FALSE(RegionUtils::IsEea()) << language;
    }
}

} // namespace sdk
