/*
 * Tests the transmitter for the attribution service, the one that passes events to the analytics
 * agent, and how a slow transmitter affects the others. The fakes append their calls to a text, so
 * one comparison checks content, order and number of calls. Services and transmitters are
 * registered before Initialize, as later transmitters are ignored. After that the tests move time
 * on with Wait, which brings on retries and the end of slow starts.
 */
#include "SdkPlayer.h"
#include "kit/FakeAttributionSdk.h"
#include "sdk/core/analytics/AnalyticsKivo.h"
#include "sdk/core/analytics/ImpressionData.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/storage/AppProperty.h"
#include <gtest/gtest.h>
#include <regex>

namespace sdk
{
namespace
{

struct TransmittersTest : testing::Test
{
    SdkPlayer player;
    std::shared_ptr<FakeAttributionSdk> service = std::make_shared<FakeAttributionSdk>();
    std::shared_ptr<KivoAttribution> attribution;

    void Start()
    {
        PlatformServices::Register<IAttributionSdk>(service);
        // Events in this map reach the service, others don't. For buy, a converter turns the value
        // into af_revenue, so 1.5 arrives as the text "1.5".
        attribution = std::make_shared<KivoAttribution>(
            AttributionConfig{"key",
                              "id",
                              {{{"buy", {KivoAttribution::ValueToAfRevenue}}, {"broken", {}}, {"end", {}}}},
                              true});
        KivoAnalytics::Instance().RegisterTransmitter(attribution);
        // Consent may be known before Initialize or after it; events wait for both.
        ConsentManager::Instance().RefreshConsents();
        KivoAnalytics::Instance().Initialize();
    }
    // Empties the text, so the next call returns just what came since.
    std::string Heard() { return std::exchange(service->calls, ""); }
};

TEST_F(TransmittersTest, AttributionQueuesEventsUntilStarted)
{
    // The first three starts fail. With the pauses below, the tries come at 0, 2, 4 and 7 s: three
    // lie within the first 6.5 s, and the fourth succeeds in the second after that.
    service->failures = 3;
    service->id = "0123456789";
    Start();
    KivoAnalytics& analytics = KivoAnalytics::Instance();
    std::string recorded; // for the debug tools
    analytics.eventRecorded.Connect(&analytics, [&](const std::string& line) { recorded += line + "\n"; });
    analytics.LogEvent("broken");
    analytics.LogEvent("buy", {{"value", 1.5}, {"revenue", 2}, {"item", "hat"}});
    analytics.LogEvent("unknown");
    analytics.TrackAdRevenue({.Platform = "AdMob"});
    player.Wait(6.5f); // retries after 2, 2 and 3 s
    EXPECT_EQ(Heard(), "debug keyid nyy start start start ");
    // The service now starts without an id, so "unknown" is published until a later look finds the
    // id set below.
    service->id.clear();
    player.Wait(1);
    // After the start the queue is sent in its order. The event named unknown isn't in the map,
    // numbers are passed as text, and ad revenue has a call of its own.
    EXPECT_EQ(Heard(), R"(start broken{} buy{"af_revenue":"1.5","item":"hat","revenue":"2"} revenue1 )");
    EXPECT_EQ(analytics.ObservableUserIdentification().Get().AttributionId, "unknown");
    service->id = "0123456789";
    player.Wait(3);
    EXPECT_EQ(analytics.ObservableUserIdentification().Get().AttributionId, "0123456789");
    analytics.LogEvent("end");
    EXPECT_EQ(Heard(), "end{} ");
    const std::string reports = player.Reports();
    // An event that had to wait has two lines: one when it was logged, without Y, and one with Y
    // alone when it was sent. The later end is sent at once and needs one line with both. Of the
    // attribution id, the log shows just the first and last two characters.
    for (const char* line : {R"(<FMK---> buy {"value":1.5)", R"(<-----Y> buy {"value":1.5)", "<FMK--Y> end",
                             "<-----Y> trackAdRevenue", "af_sdk_start", "appsflyer_id=01******89"})
        EXPECT_NE(reports.find(line), reports.npos) << line << "\n" << reports;
    // The first and the last place found are the same, so the debug tools get buy once despite its
    // two lines in the log.
    EXPECT_EQ(recorded.find("> buy"), recorded.rfind("> buy")) << recorded;
    EXPECT_EQ(recorded.find("trackAdRevenue"), recorded.npos) << "no event";
}

TEST_F(TransmittersTest, AttributionRespectsDeniedConsent)
{
    Start();
    using enum ConsentType;
    // The letters stand for the EEA flag, data usage and personalization; a ? appears where the
    // consent holds no answer.
    const std::pair<ConsentData, std::string> cases[]{
        {{true, {{AdUserData, false}, {AdPersonalization, false}}}, "ynn "},
        {{true, {{AdUserData, true}, {AdPersonalization, false}}}, "yyn "},
        {{true, {}}, "yy? "}, // types that were never asked for count as granted
        {{false, {}}, "nyy "}};
    for (const auto& [consent, heard] : cases)
    {
        // Drops the calls of Start or of the case before.
        Heard();
        attribution->SetConsent(consent);
        EXPECT_EQ(Heard(), heard);
    }
}

TEST_F(TransmittersTest, AttributionKeepsTheFirstConversionData)
{
    Start();
    service->ConversionData.Set({R"({"af_status": "Non-organic", "media_source": "poster"})"});
    EXPECT_FALSE(service->ConversionData.Get().IsOrganicInstall());
    EXPECT_EQ(service->ConversionData.Get().GetMediaSource(), "poster");
    // Text that isn't JSON counts as an organic install instead of failing.
    EXPECT_TRUE(AttributionConversionData{"damaged"}.IsOrganicInstall());

    const PropertyKey key = PropertyKey::General("appsflyer_conversion_data");
    EXPECT_NE(AppProperty::Get(key, "").find("poster"), std::string::npos);
    player.Restart();
    // A new service for the new program, so that nothing but the saved data links the two runs.
    service = std::make_shared<FakeAttributionSdk>();
    Start();
    service->ConversionData.Set({R"({"af_status": "Non-organic", "media_source": "friend"})"});
    EXPECT_NE(AppProperty::Get(key, "").find("poster"), std::string::npos) << "the first counts";
}

TEST_F(TransmittersTest, AttributionLogsLinksWithoutSecrets)
{
    Start();
    service->AppOpenAttribution.Set({{"link", "pond://open?token=frog"}});
    // The value of the token is masked, while the rest of the link stays readable.
    EXPECT_EQ(Log::DumpRecords("Appsflyer").back().message,
              R"(App open attribution received: {"link":"pond://open?token=***"})");
}

struct Agent : IAnalyticsAgent
{
    // Set by the tests: the difference is the number of events that still wait for their upload.
    int total = 0, uploaded = 0;
    std::string heard, snapshot;
    KivoMap settings;
    bool fails = false;

    void Init(const KivoMap& given) override
    {
        settings = given;
        heard += "init ";
    }
    void SetUserProperty(const std::string& key, const std::string& value) override
    {
        heard += key + "=" + value + " ";
    }
    void SetScreen(const std::string& name) override { heard += "screen=" + name + " "; }
    void LogEvent(const std::string& name, const std::string& json, int priority) override
    {
        // The priority follows the JSON directly, so a{"half":0.5}10 means priority 10.
        heard += name + json + std::to_string(priority) + " ";
        // Raised while LogEvent still runs, so the handler may log an event of its own inside this
        // call.
        if (fails)
            failed(R"({"logger_error": 1, "data": {"code": -1, "msg": "full"}})");
    }
    int GetEventCountTotal() override { return total; }
    int GetEventCountUploaded() override { return uploaded; }
    std::string GetAuditSnapshot() override { return snapshot; }
};

TEST_F(TransmittersTest, AnalyticsKivoSendsEventsAndReportsErrors)
{
    PlatformServices::Register<INetworkConnectivityMonitor>(std::make_shared<FakeConnectivityMonitor>());
    NetworkUtils::Instance().Initialize();
    AppEnv env;
    env.AppSpec.Deployment.EnableErrorLog = true;
    KivoSdk::SetAppEnv(env);
    auto agent = std::make_shared<Agent>();
    PlatformServices::Register<IAnalyticsAgent>(agent);
    KivoAnalytics& analytics = KivoAnalytics::Instance();
    ConsentManager::Instance().RefreshConsents();
    analytics.Initialize();
    player.Wait(0.1f);
    analytics.LogEvent("a", {{"half", 0.5}});
    analytics.LogEvent("b", {}, {.Capabilities = AnalyticsCapabilities{AnalyticsCapabilities::Firebase}});
    analytics.LogEvent("c");
    analytics.SetUserProperty("", "x");
    analytics.SetUserProperty("d", "x", AnalyticsCapabilities{AnalyticsCapabilities::Firebase});
    analytics.SetScreen("home");
    // Events and properties for Firebase alone don't reach the agent, and a property without a
    // name is ignored.
    EXPECT_EQ(agent->heard, R"(init a{"half":0.5}10 c10 screen=home )");

    // The data has to bring the closing brace of the outer object as well; without it the message
    // is damaged JSON. The result is what this one error added to the log.
    auto reports = [&](const std::string& data) {
        const std::string before = player.Reports();
        agent->failed(R"({"logger_error": 1, "data": )" + data);
        return player.Reports().substr(before.size());
    };
    const std::string uploadFailed = R"({"code": 14, "msg": "no route"}})";
    // Failed uploads are reported by the number of waiting events: 49 - 0 = 49 and 100 - 70 = 30
    // give no report, 100 - 50 = 50 does.
    agent->total = 49;
    EXPECT_EQ(reports(uploadFailed), "");
    agent->total = 100, agent->uploaded = 70;
    EXPECT_EQ(reports(uploadFailed), "");
    agent->uploaded = 50;
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(reports(uploadFailed),
                  R"([EVENT] <FMK---> dev_audit {"item_name":"UPLOAD_FAIL","country":"",)"
                  R"("network":"ReachableViaLocalAreaNetwork","exp":"not_set","err":"no route"})"
                  "\n");
    // After five reports of this error the sixth is held back.
    EXPECT_EQ(reports(uploadFailed), "");
    // Damaged JSON isn't dropped but reported with the parser's error.
    EXPECT_NE(reports(R"({"code": 1)").find("JsonEX:"), std::string::npos);
    // For code 22 the agent's snapshot becomes part of the report.
    agent->snapshot = R"({"lost": 3})";
    EXPECT_NE(reports(R"({"code": 22, "msg": ""}})").find(R"("lost":3)"), std::string::npos);
    EXPECT_EQ(reports(R"({"code": 22, "msg": ""}})"), ""); // not repeated so soon

    player.Wait(60);
    agent->heard.clear();
    agent->fails = true;
    analytics.LogEvent("e"); // the report fails, too
    analytics.LogEvent("f");
    // The failure of e brings one dev_audit, which fails in turn but causes no other, so there is
    // no endless loop. The failure of f so soon after adds nothing.
    EXPECT_TRUE(std::regex_match(agent->heard, std::regex("e10 dev_audit[^ ]*10 f10 "))) << agent->heard;
}

// A transmitter for Facebook that has to wait until it is ready.
struct SlowTransmitter : AnalyticsTransmitter
{
    float seconds;
    std::string heard;

    explicit SlowTransmitter(float aSeconds) : seconds(aSeconds) {}
    engine::Task Initialize() override { co_await engine::RealSeconds(seconds); }
    AnalyticsCapabilities Hear(const std::string& what, AnalyticsCapabilities to)
    {
        // Notes just what is meant for Facebook, so the device id, the screen and the audit event
        // are missing from the expected text.
        if (to.HasCapability(AnalyticsCapabilities::Facebook))
            heard += what + " ";
        return {};
    }
    AnalyticsCapabilities Transmit(const std::string& name, const KivoMap&, AnalyticsCapabilities to,
                                   const AppEventOptions&) override
    {
        return Hear(name, to);
    }
    void TransmitProperty(const std::string& key, const std::string&, AnalyticsCapabilities to) override
    {
        Hear(key, to);
    }
    void TransmitScreen(const std::string& name, AnalyticsCapabilities to) override { Hear(name, to); }
};

TEST_F(TransmittersTest, SlowTransmittersDelayOnlyTransmitters)
{
    constexpr float Never = 1e9f;
    // The first transmitter becomes ready after a minute, the second not within the test.
    for (float seconds : {60.f, Never})
    {
        player.Restart();
        auto agent = std::make_shared<Agent>();
        auto transmitter = std::make_shared<SlowTransmitter>(seconds);
        PlatformServices::Register<IAnalyticsAgent>(agent);
        KivoAnalytics& analytics = KivoAnalytics::Instance();
        analytics.RegisterTransmitter(transmitter);
        analytics.LogEvent("start");
        analytics.Initialize();
        ConsentManager::Instance().RefreshConsents();
        analytics.ApplyDeviceId("1234");
        analytics.SetScreen("home");
        analytics.LogKivoEvent("audit");
        analytics.LogEvent("end");
        const std::string all = "init start10 device_id=1234 screen=home audit10 end10 ";
        // Checked without a wait: the agent gets everything at once, even what was logged before
        // Initialize.
        EXPECT_EQ(agent->heard, all);
        player.Wait(59);
        EXPECT_EQ(transmitter->heard, "");
        // 59 + 2 = 61 s is past the 60 s of the first transmitter, which now gets its queue in
        // order. The agent must not get the events again.
        player.Wait(2);
        EXPECT_EQ(transmitter->heard, seconds == Never ? "" : "start end ");
        EXPECT_EQ(agent->heard, all);
    }
}

TEST_F(TransmittersTest, AppMayChangeTheirConfig)
{
    struct App : IKivoSdkProtocol, IAnalyticsDelegate
    {
        IAnalyticsDelegate* AnalyticsDelegate() override { return this; }
        void BuildAnalyticsConfig(AnalyticsConfig& config) override
        {
            config.enable_serial_upload = true;
            config.af_force_data_usage = false;
        }
    };
    KivoSdk::SetAppEnv({.Protocol = std::make_shared<App>()});
    auto agent = std::make_shared<Agent>();
    PlatformServices::Register<IAnalyticsAgent>(agent);
    // Builds the config with the app's changes before Start initializes the transmitters that read
    // it.
    KivoAnalytics::Instance().Prepare();
    Start();
    EXPECT_EQ(agent->settings["enableSerialUpload"], KivoValue(true));
    Heard();
    attribution->SetConsent({true, {}});
    // With forced data usage the same consent gives "yy? " in the test of denied consent; without
    // it, the missing answer is passed on as missing.
    EXPECT_EQ(Heard(), "y?? ");
}

} // namespace
} // namespace sdk
