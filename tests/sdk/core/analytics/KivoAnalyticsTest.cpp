/*
 * Feeds events, user properties, consent, ad revenue and network changes into the analytics and
 * compares what a recording transmitter hears or what the log file holds. Events are queued until
 * Initialize has run and the consent is known, so many tests begin with InitializeAnalytics. In
 * the expected lines the angle brackets have a place for each destination: the bits 1, 2 and 4
 * show as F, M and K, and a dash stands for one that isn't used. Saved data outlives a Restart,
 * while transmitters and the app's environment are set again after it.
 */
#include "sdk/core/analytics/KivoAnalytics.h"

#include "SdkPlayer.h"
#include "engine/tasks/Clock.h"
#include "engine/tasks/Threads.h"
#include "sdk/core/account/PushMessagingManager.h"
#include "sdk/core/analytics/AdRevenue.h"
#include "sdk/core/analytics/AnalyticsObserver.h"
#include "sdk/core/analytics/VirtualCurrency.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"
#include <gtest/gtest.h>

namespace sdk
{
namespace
{

// Records its calls.
struct RecordingTransmitter : AnalyticsTransmitter
{
    std::string heard;

    engine::Task Prepare() override
    {
        co_await engine::Seconds(1);
        heard += "prepare ";
        // Thrown after the call is noted: a transmitter whose preparation fails is initialized all
        // the same, as the first test expects.
        throw std::runtime_error("not quite");
    }
    void SetConsent(const ConsentData& consent) override { heard += consent.IsEea ? "eea " : "free "; }
    engine::Task Initialize() override
    {
        heard += "initialize ";
        return {};
    }
    AnalyticsCapabilities Transmit(const std::string& name, const KivoMap& parameters,
                                   AnalyticsCapabilities to, const AppEventOptions&) override
    {
        // Noted before the exception below, so a test can see that a failing event did arrive.
        heard += name + engine::ToJson(parameters) + to.FlagStr() + " ";
        if (name == "broken")
            throw std::runtime_error("broken");
        // Names one more destination than was asked for. The log adds it to the requested ones:
        // FMK--- becomes FMK-T-.
        return {AnalyticsCapabilities::ThinkingData};
    }
    void TransmitProperty(const std::string& key, const std::string& value, AnalyticsCapabilities to) override
    {
        heard += key + "=" + value + to.FlagStr() + " ";
    }
    void OnPushMessageReceived(const KivoMap& message) override { heard += engine::ToJson(message) + " "; }
};

struct KivoAnalyticsTest : testing::Test
{
    SdkPlayer player;
    std::shared_ptr<FakeConnectivityMonitor> monitor = std::make_shared<FakeConnectivityMonitor>();

    // The player is declared first, so the program already runs when the fake monitor is
    // registered.
    KivoAnalyticsTest() { PlatformServices::Register<INetworkConnectivityMonitor>(monitor); }

    static KivoAnalytics& Analytics() { return KivoAnalytics::Instance(); }
    // Both calls are needed: without known consent, events stay in the queue.
    static void InitializeAnalytics()
    {
        Analytics().Initialize();
        ConsentManager::Instance().RefreshConsents();
    }
    bool HasReported(const std::string& line) const
    {
        // Searches the whole log so far, so a line from an earlier step of the test counts, too.
        return player.Reports().find(line) != std::string::npos;
    }
};

TEST_F(KivoAnalyticsTest, QueuesEventsUntilConsentIsKnown)
{
    auto transmitter = std::make_shared<RecordingTransmitter>();
    Analytics().RegisterTransmitter(nullptr); // ignored
    Analytics().RegisterTransmitter(transmitter);
    KivoMap parameters{{"level", 3}, {"none", {}}, {"half", 0.5}};
    Analytics().LogEvent("one", parameters);
    // The queued event must have its own copy of the parameters: it is heard with level 3, not 4.
    parameters.Set("level", 4);
    Analytics().SetUserProperty("music", "on");
    Analytics().Initialize();
    Analytics().RegisterTransmitter(std::make_shared<RecordingTransmitter>()); // ignored: already initialized
    // Longer than the second that Prepare takes, so it is the missing consent that holds back the
    // rest.
    player.Wait(2);
    EXPECT_EQ(transmitter->heard, "prepare ");
    ConsentManager::Instance().RefreshConsents();
    player.Wait(0.1f);
    // The consent is passed on before the transmitter is initialized, then the queue follows in
    // its order. The parameter without a value is left out, and the property goes to F and K but
    // not to M.
    EXPECT_EQ(transmitter->heard,
              R"(prepare free initialize one{"level":3,"half":0.5}FMK--- music=onF-K--- )");
    Analytics().LogEvent("broken");
    Analytics().LogException(std::runtime_error("two\nlines"));
    // The event whose transmission failed is logged as well, but without the T, since nothing was
    // returned for it. The line break in the exception becomes a space, which keeps an entry on
    // one line.
    EXPECT_EQ(player.Reports(), R"([EVENT] <FMK-T-> one {"level":3,"half":0.5}
[PROPS] music=on
[EVENT] <FMK---> broken {}
[EXCEPTION] two lines
)");
    Analytics().UnregisterTransmitter(transmitter);
    transmitter->heard.clear();
    Analytics().LogEvent("two");
    EXPECT_EQ(transmitter->heard, "");
}

TEST_F(KivoAnalyticsTest, CrashReportersHearOfEachError)
{
    std::string heard;
    Analytics().exceptionLogged.Connect(&Analytics(), [&](const std::string& text) { heard += text + "|"; });
    AnalyticsObserver::Instance().ObserveCrashes();
    Analytics().LogException(std::runtime_error("abnormal revenue"));
    // Not heard, as it doesn't ask for the crash reporter. The next one does, and the value of its
    // token is masked before the listener gets it.
    KivoSdk::CrashCaptured({.Type = "Ads", .Message = "offline"});
    KivoSdk::CrashCaptured({.Type = "Ads", .Message = "/buy?token=frog", .ReportToCrashReporter = true});
    EXPECT_EQ(heard, "abnormal revenue|/buy?token=***|");
}

TEST_F(KivoAnalyticsTest, TransmitsPushMessages)
{
    struct Messages : IPushMessaging, engine::Service
    {
        engine::Future<std::string> FetchToken() override { co_return ""; }
    };
    auto messages = std::make_shared<Messages>();
    auto transmitter = std::make_shared<RecordingTransmitter>();
    PlatformServices::Register<IPushMessaging>(messages);
    PushMessagingManager::Instance().Initialize();
    Analytics().RegisterTransmitter(transmitter);
    InitializeAnalytics();
    // Lets the second of Prepare pass, so that the calls of the start can be cleared before the
    // message comes.
    player.Wait(2);
    transmitter->heard.clear();
    messages->messageReceived({{"from", "news"}, {"login_token", "frog"}});
    // The transmitter gets the message whole, while the SDK's own log must not show the value of
    // the login token.
    EXPECT_EQ(transmitter->heard, R"({"from":"news","login_token":"frog"} )");
    EXPECT_EQ(Log::DumpRecords("Messaging").back().message.find("frog"), std::string::npos);
}

TEST_F(KivoAnalyticsTest, LogEventWorksOnAnyThread)
{
    InitializeAnalytics();
    // The comma runs LogEvent and then gives the worker a result of true.
    auto work = engine::RunOnWorker([] { return KivoAnalytics::Instance().LogEvent("from afar"), true; });
    player.Wait(0.1f);
    EXPECT_TRUE(work.Done());
    EXPECT_TRUE(HasReported("from afar"));
}

TEST_F(KivoAnalyticsTest, RemoteConfigSetsTheDefaultDestinations)
{
    Analytics().Prepare();
    InitializeAnalytics();
    player.FetchConfig(R"({"analytics_config": {"cap": ["kivo"]}})");
    // Destinations given with the call win over the config: 1 shows as F although the config names
    // just kivo. The 8 doesn't appear in the log.
    Analytics().LogEvent("a", {}, {.Capabilities = AnalyticsCapabilities{8 | 1}});
    Analytics().LogEventEx("b", "category", "name", 1.5, {{"more", 1}});
    // An empty name and a missing value add nothing, so the caller's own item_name stays and just
    // the category is appended.
    Analytics().LogEventEx("c", "category", "", {}, {{"item_name", "own"}});
    EXPECT_EQ(player.Reports(), R"([EVENT] <F-----> a {}
[EVENT] <--K---> b {"more":1,"item_category":"category","item_name":"name","value":1.5}
[EVENT] <--K---> c {"item_name":"own","item_category":"category"}
)");
}

TEST_F(KivoAnalyticsTest, AppRulesOverrideTheDestinations)
{
    struct App : IKivoSdkProtocol, IAnalyticsDelegate
    {
        IAnalyticsDelegate* AnalyticsDelegate() override { return this; }
        void BuildAnalyticsConfig(AnalyticsConfig& config) override
        {
            config.cap = {"facebook"};
            config.rules.ExplicitEvents = {{"ads_end", To(4)}, {"ad_impression", To(3)}};
            // An explicit rule beats these: ads_end matches the first one, which would give F, but
            // is sent to K. For ads_imp this rule decides, so it gets F. No rule fits level_end,
            // so it goes to M, the facebook of the config.
            config.rules.PriorityRules = {
                {[](const std::string& name) { return name.starts_with("ads_"); }, To(1)}, {Fail, {}}};
        }
        static bool Fail(const std::string& name)
        {
            if (name == "broken")
                throw std::runtime_error("no rule");
            return false;
        }
        static AppEventOptions To(int bits) { return {.Capabilities = AnalyticsCapabilities{bits}}; }
    };
    AppEnv env{.Protocol = std::make_shared<App>()};
    env.AppSpec.Deployment.EnabledKivoAnalyticsStrategy = true;
    KivoSdk::SetAppEnv(env);
    Analytics().Prepare();
    Analytics().LogEvent("broken"); // queued, and doesn't stop the others
    InitializeAnalytics();
    for (const char* event : {"ads_end", "broken", "ads_imp", "level_end"})
        Analytics().LogEvent(event);
    // Destinations given with the call beat the explicit rule, too: 3 is F and M instead of K.
    Analytics().LogEvent("ads_end", {}, App::To(3));
    EXPECT_EQ(player.Reports(), R"([EVENT] <--K---> ads_end {}
[EVENT] <F-----> ads_imp {}
[EVENT] <-M----> level_end {}
[EVENT] <FM----> ads_end {}
)");
    // The explicit rule asks for 3, thus F and M, but M is taken out for this event.
    AdRevenue::LogAdImpression({});
    EXPECT_TRUE(HasReported("<F-----> ad_impression")) << "never to Facebook";
}

TEST_F(KivoAnalyticsTest, LastConfigStaysIfTheAppRejectsANewOne)
{
    struct App : IKivoSdkProtocol, IAnalyticsDelegate
    {
        IAnalyticsDelegate* AnalyticsDelegate() override { return this; }
        void BuildAnalyticsConfig(AnalyticsConfig& config) override
        {
            // Changes the config before it may throw below, so a rejected config has been altered
            // halfway and can't be used.
            std::erase(config.cap, "facebook");
            if (config.abnormal_revenue_threshold == 7)
                throw std::runtime_error("unknown threshold");
        }
    };
    KivoSdk::SetAppEnv({.Protocol = std::make_shared<App>()});
    Analytics().Prepare();
    player.FetchConfig(R"({"analytics_config": {"abnormal_revenue_threshold": 7}})");
    // The built-in FMK without facebook, as accepted in Prepare; the rejected config has changed
    // nothing.
    EXPECT_EQ(Analytics().Capabilities().FlagStr(), "F-K---");
    player.FetchConfig(R"({"analytics_config": {"cap": ["kivo"]}})");
    EXPECT_EQ(Analytics().Capabilities().FlagStr(), "--K---");

    player.FetchConfig(R"({"analytics_config": {"abnormal_revenue_threshold": 7}})");
    player.Restart(); // with the rejected config, which is cached
    KivoSdk::SetAppEnv({.Protocol = std::make_shared<App>()});
    // Loads the cached config first, so that the analytics meet the rejected one as they prepare.
    RemoteConfigManager::Instance().Prepare();
    Analytics().Prepare();
    // The new program has accepted no config yet, so it falls back to the defaults after the app's
    // change, not to the K of the earlier run.
    EXPECT_EQ(Analytics().Capabilities().FlagStr(), "F-K---");
}

TEST_F(KivoAnalyticsTest, IdOfTheCloudAnalyticsIsKnownInLaterRuns)
{
    Analytics().ApplyAppInstanceId("cloud-1");
    player.Restart();
    // Preparing is enough to load the saved id; it needs neither consent nor Initialize.
    Analytics().Prepare();
    EXPECT_EQ(Analytics().ObservableUserIdentification().Get().AppInstanceId, "cloud-1");
}

TEST_F(KivoAnalyticsTest, UserPropertiesAreSentAgainAfterARestart)
{
    const AnalyticsCapabilities onlyKivo{AnalyticsCapabilities::Kivo};
    Analytics().SetUserProperty("b_level", "7");
    Analytics().SetUserProperty("club", "frogs", onlyKivo);
    Analytics().SetUserProperty("music", "on", onlyKivo);
    // Replaces the value and the destinations saved with it: music is later sent to F and K, no
    // longer to K alone.
    Analytics().SetUserProperty("music", "off"); // to the default destinations again
    // The second round shows that sending the saved properties doesn't use them up.
    for (int start : {1, 2})
    {
        player.Restart();
        auto transmitter = std::make_shared<RecordingTransmitter>();
        Analytics().RegisterTransmitter(transmitter);
        Analytics().Prepare();
        InitializeAnalytics();
        player.Wait(2);
        EXPECT_EQ(transmitter->heard,
                  "prepare free initialize b_level=7F-K--- club=frogs--K--- music=offF-K--- ")
            << start;
    }
}

TEST_F(KivoAnalyticsTest, LogsOfflineOnceADay)
{
    InitializeAnalytics();
    AnalyticsObserver::Instance().ObserveAll();
    NetworkUtils::Instance().Initialize();
    auto setNetworks = [&](NetworkConnections now) {
        monitor->networks = now;
        // Gives NetworkUtils time to notice the change.
        player.Wait(11);
    };
    setNetworks({NetworkConnection::Wifi, NetworkConnection::VPN});
    EXPECT_TRUE(HasReported("[PROPS] network=wifi-vpn"));
    setNetworks({});
    EXPECT_TRUE(HasReported(R"(kivo_offline {"from":"wifi-vpn"})"));
    setNetworks({NetworkConnection::Mobile});
    setNetworks({});
    // The second loss of the network comes within a day of the first report, so it isn't logged.
    EXPECT_FALSE(HasReported(R"({"from":"mobile"})"));
    // Moves the clock on by a day in milliseconds. The program is still offline, so the next
    // report names none as the network before.
    engine::Clock::SetUnixMs(engine::Clock::UnixMs() + 86'400'000);
    setNetworks({});
    EXPECT_TRUE(HasReported(R"({"from":"none"})"));
}

TEST_F(KivoAnalyticsTest, ExperimentIsActivatedByItsEvent)
{
    RemoteConfigManager::Instance().Prepare();
    InitializeAnalytics();
    AnalyticsObserver::Instance().ObserveAll();
    // A value is a group, with a bar and the event that activates it if there is one. The board
    // group has no event and is set at once, without its spaces; coins waits for level_end. The
    // prefix kivo_ab_ may be left out of a name. An overlong name gives no property, and neither
    // does a value with nothing before the bar.
    player.FetchConfig(R"({"kivo_ab_1": {"kivo_ab_board": " b ", "coins": "x|level_end", "none": "|a",
                               "a_name_that_is_too_long": "c"}})");
    EXPECT_TRUE(HasReported("[PROPS] ab_board=b\n"));
    EXPECT_FALSE(HasReported("ab_coins"));
    Analytics().LogEvent("level_end");
    EXPECT_TRUE(HasReported("[PROPS] ab_coins=x\n"));
    EXPECT_FALSE(HasReported("ab_none"));
    EXPECT_FALSE(HasReported("too_long"));
}

TEST_F(KivoAnalyticsTest, AdPaidEventDependsOnTheFormat)
{
    InitializeAnalytics();
    // Formats come in mixed case. A banner has no paid event, which the empty name stands for.
    for (auto [format, event] : {std::pair("native_inter", "nads_paid"),
                                 {"Rewarded", "rads_paid"},
                                 {"INTER", "iads_paid"},
                                 {"BANNER", ""}})
    {
        const std::string before = player.Reports();
        Analytics().TrackAdRevenue({.UnitFormat = format, .PublisherRevenue = 0.01});
        // Cuts off what was logged before, so that the events of earlier formats don't count.
        const std::string now = player.Reports().substr(before.size());
        EXPECT_TRUE(now.starts_with("[EVENT] <F-K---> ad_impression {")) << now;
        EXPECT_TRUE(*event ? now.find(std::string("<FMK---> ") + event) != now.npos
                           : now.find("_paid") == now.npos)
            << now;
    }
}

TEST_F(KivoAnalyticsTest, LogsVirtualCurrency)
{
    InitializeAnalytics();
    const VirtualCurrencyChange change{.CurrencyName = "coin", .Value = 5, .Balance = 12, .ItemName = "hint"};
    LogEarnVirtualCurrency(change);
    // Spending is logged twice: with the same parameters as earning, and under Facebook's own
    // event name for M alone, with the item's name as the content id.
    LogSpendCredits(change);
    // What the change leaves out, here category, scene and level name, is sent as unknown.
    const std::string parameters = R"({"virtual_currency_name":"coin","value":5.0,"balance":12.0,)"
                                   R"("item_category":"unknown","item_name":"hint","scene":"unknown",)"
                                   R"("level_name":"unknown"})";
    EXPECT_EQ(player.Reports(), "[EVENT] <FMK---> earn_virtual_currency " + parameters +
                                    "\n[EVENT] <FMK---> spend_virtual_currency " + parameters +
                                    "\n[EVENT] <-M----> fb_mobile_spent_credits "
                                    R"({"fb_content_type":"","fb_content_id":"hint","fb_content":""})"
                                    "\n");
}

TEST_F(KivoAnalyticsTest, AccumulatesRevenueUpToThresholds)
{
    AppEnv env;
    env.AppSpec.Deployment.CumulativeRevenueThresholds = {0.5, 0.01, 1.25};
    KivoSdk::SetAppEnv(env);
    auto add = [](double revenue) {
        return AdRevenue::AccumulateAndLogExtendedAdRevenue({.PublisherRevenue = revenue});
    };
    using Names = std::set<std::string>;
    EXPECT_EQ(add(0.4), Names());
    player.Restart();
    KivoSdk::SetAppEnv(env);
    // The first 0.4 was saved over the restart: 0.4 + 0.4 = 0.8 is past 0.5, whose name is its
    // digits without the point. The total then goes on: 0.8 + 0.45 reaches 1.25. The thresholds
    // needn't be sorted, and 0.01 gives no name although the first amount is past it.
    EXPECT_EQ(add(0.4), Names{"05"});
    EXPECT_EQ(add(0.45), Names{"125"});
    EXPECT_EQ(add(1000), Names()); // implausible, so it is ignored
}

} // namespace
} // namespace sdk
