/*
 * Drives the ad and analytics code in simulated time and compares the lines that it logs with
 * expected texts. RevenueTest sends impressions straight to AdImpressionController and reads back
 * the events that each one caused, whereas AdReportsTest runs ads through AdsPlayer and looks up
 * single events in the log. Both fixtures set the app environment first, then initialize the
 * analytics, then refresh the consents. Where the order of an ad's events matters, SilentAdsSdk
 * hands out one ad that stays quiet until the test dispatches an event. Settings, clock and
 * analytics are reached through process-wide objects, so a step within a test builds on what
 * earlier steps left there.
 */
#include "AdsPlayer.h"

#include "engine/tasks/Clock.h"
#include "sdk/core/ads/AdImpressionController.h"
#include "sdk/core/ads/AdReports.h"
#include "sdk/core/ads/AdsSegments.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/device/PlatformUtils.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/AppProperty.h"
#include "sdk/core/storage/KivoSettings.h"
#include <cmath>
#include <thread>

// Tests of ad revenue, its reports, and the limits on how often ads are shown.
namespace sdk
{
namespace
{

// Serves as its own analytics delegate, so a test can change the two fields while the SDK runs.
// The purchase switch is asked through ShouldReportPurchase; the revenue limit is passed on when
// BuildAnalyticsConfig is called.
struct App : IKivoSdkProtocol, IAnalyticsDelegate
{
    bool reportsPurchases = true;
    int maxRevenue = 10;
    IAnalyticsDelegate* AnalyticsDelegate() override { return this; }
    void BuildAnalyticsConfig(AnalyticsConfig& config) override
    {
        config.abnormal_revenue_threshold = maxRevenue;
    }
    bool ShouldReportPurchase(double, const ImpressionData&) override { return reportsPurchases; }
};

struct RevenueTest : testing::Test
{
    // Declared first, so it is constructed before the other members and the SDK calls in the
    // constructor, and destroyed after the other members.
    SdkPlayer player;
    std::shared_ptr<App> app = std::make_shared<App>();

    RevenueTest()
    {
        // The analytics get their delegate through this protocol, so it has to be set before
        // Initialize.
        KivoSdk::SetAppEnv({.Protocol = app});
        KivoAnalytics::Instance().Initialize();
        ConsentManager::Instance().RefreshConsents();
    }

    // Reports an ad impression. Returns the names and values of the analytics events that it causes.
    std::string ReportImpression(double revenue, const std::string& network = "Test")
    {
        // Remembering the length of the log lets the result leave out what earlier impressions
        // wrote.
        const size_t before = player.Reports().size();
        AdImpressionController::OnAdsImpression({.PublisherRevenue = revenue, .NetworkName = network});
        std::istringstream lines(player.Reports().substr(before));
        std::string events;
        for (std::string line; std::getline(lines, line);)
        {
            // A log line looks like "[EVENT] <--K---> ad_impression {...}": the name lies between
            // the first "> " and the " {" before the parameters. Lines without parameters are
            // skipped.
            const size_t name = line.find("> ") + 2, brace = line.find(" {");
            if (brace == line.npos)
                continue;
            KivoMap parameters;
            engine::FromJson(line.substr(brace), parameters);
            // An event without a "value" parameter yields an empty text, which is why
            // trackAdRevenue appears in the expectations with nothing but a space after it.
            events += line.substr(name, brace - name) + " " + parameters["value"].ToText() + "; ";
        }
        return events;
    }
};

TEST_F(RevenueTest, AccumulatedRevenueIsReportedOnce)
{
    // 0.004 and then 0.008 are too little to report; the third impression brings the sum to 0.012,
    // which is sent and starts again from zero.
    EXPECT_EQ(ReportImpression(0.004), "ad_impression 0.004; trackAdRevenue ; ");
    ReportImpression(0.004);
    EXPECT_EQ(ReportImpression(0.004),
              "ad_impression 0.004; trackAdRevenue ; tch_ad_rev_roas_001 0.012; app_purchase 0.012; ");
    // The two sums run separately. The first was emptied at 0.012 and so holds just 0.25, while
    // the second still has all four impressions: 3 * 0.004 + 0.25 = 0.262.
    EXPECT_EQ(ReportImpression(0.25),
              "ad_impression 0.25; trackAdRevenue ; tch_ad_rev_roas_001 0.25; app_purchase 0.25; "
              "tch_ad_rev_roas_02 0.262; ");
    EXPECT_EQ(ReportImpression(0.004), "ad_impression 0.004; trackAdRevenue ; ");
}

TEST_F(RevenueTest, ImpressionsMayComeFromAnyThread)
{
    // Joining first means the impression has been handed over before the simulated time moves on;
    // the short wait leaves room for work that the call put off.
    std::thread([] { AdImpressionController::OnAdsImpression({.PublisherRevenue = 0.5}); }).join();
    player.Wait(0.1f);
    EXPECT_NE(player.Reports().find("ad_impression"), std::string::npos);
}

TEST_F(RevenueTest, InvalidRevenueIsIgnored)
{
    for (double revenue : {0., -1., std::nan(""), double(INFINITY)})
        EXPECT_EQ(ReportImpression(revenue), "") << revenue;
    // The limit itself already counts as abnormal: 10 against a maximum of 10 logs this one event
    // and no ad_impression.
    EXPECT_EQ(ReportImpression(10), "tch_ad_rev_value_abnormal 10; ");
    app->maxRevenue = 20;
    // The raised maximum reaches the analytics through BuildAnalyticsConfig, hence the new
    // preparation before the same revenue is tried again.
    KivoAnalytics::Instance().Prepare();
    EXPECT_EQ(ReportImpression(10).find("abnormal"), std::string::npos);
    // If the saved 99.999 were kept, the next impression would report the sum at once. After a
    // reset there is only 0.005, which is below the reporting threshold.
    AppProperty::Set(PropertyKey::General("total_ad_revenue_001"), 99.999);
    EXPECT_EQ(ReportImpression(0.005).find("roas_001"), std::string::npos)
        << "an impossible saved sum is reset";
}

TEST_F(RevenueTest, DeferredPurchaseIsAddedToTheNext)
{
    app->reportsPurchases = false;
    EXPECT_EQ(ReportImpression(0.05).find("app_purchase"), std::string::npos);
    ReportImpression(0.05);
    app->reportsPurchases = true;
    // The two refused purchases of 0.05 were kept, so this one carries 3 * 0.05 = 0.15. The next
    // is back to its own 0.05, which shows that the kept amount is cleared once reported.
    EXPECT_NE(ReportImpression(0.05).find("app_purchase 0.15"), std::string::npos);
    EXPECT_NE(ReportImpression(0.05).find("app_purchase 0.05"), std::string::npos);
}

TEST_F(RevenueTest, CreatesUserSegments)
{
    engine::Clock::SetUnixMs(1'780'000'000'000);
    KivoSettings& settings = KivoSettings::Instance();
    settings.BuildNumber.Set("26121958");
    settings.LifetimeDays = 10;
    ReportImpression(0.1, "Facebook");
    KivoAnalytics::Instance().SetUserProperty("b_play", "12");
    std::map<int, std::vector<int>> segments;
    for (const auto& [key, values] : CreateSegments())
        segments[key] = values;
    // 12195 is the build number 26121958 without its first two digits and its last one.
    EXPECT_EQ(segments[6], std::vector{12195});
    EXPECT_EQ(segments[8], std::vector{0});
    // Lifetime days are mapped to steps: 10 days give 14 here, and 500 days give 180 below.
    EXPECT_EQ(segments[9], std::vector{14});
    EXPECT_EQ(segments[11], std::vector{1});
    EXPECT_EQ(segments[13], std::vector{12});
    EXPECT_EQ(segments[14], std::vector{-1});
    settings.LifetimeDays = 500;
    // Moves the clock on by three days of 86,400,000 ms each; together with the longer lifetime,
    // segment 11 is then expected to fall from 1 to 0.
    engine::Clock::SetUnixMs(1'780'000'000'000 + 3 * 86'400'000LL);
    for (const auto& [key, values] : CreateSegments())
        EXPECT_FALSE((key == 9 && values != std::vector{180}) || (key == 11 && values != std::vector{0}))
            << key;
}

TEST_F(RevenueTest, InterstitialRulesFollowTheRemoteConfig)
{
    // Read before the clock is moved, as the times below are offsets in milliseconds from it.
    const long long installed = KivoSettings::Instance().FirstInstallTime;
    InterstitialRules rules;
    // The texts contain odd entries on purpose: an empty scene between the bars, an entry without
    // a gap, one that is not a number, and a scene listed twice.
    engine::FromJson(
        R"({"free_s": 300, "scene": "a||b", "sp_scene": "a:10;b;c:x;a:20;d:2;e:1000", "imp_gap_s": 120,
                         "validation": "7"})",
        rules);
    engine::Clock::SetUnixMs(installed + 299'000);
    EXPECT_EQ(rules.Check("a"), AdCause::InvalidRequest) << "too soon after the install";
    // This scene passes although it is not in the list and the free period of 300 seconds is still
    // running.
    EXPECT_EQ(rules.Check("diagnostic"), AdCause::Success);
    // The free period ends exactly at 300 seconds; one second earlier the request was refused.
    engine::Clock::SetUnixMs(installed + 300'000);
    EXPECT_EQ(rules.Check("a"), AdCause::Success);
    // The caller's own condition can refuse an allowed scene, but a condition that throws counts
    // as met, so an error in it does not cost an impression.
    EXPECT_EQ(rules.Check("a", [] { return false; }), AdCause::InvalidRequest);
    EXPECT_EQ(rules.Check("a", []() -> bool { throw std::runtime_error("broken"); }), AdCause::Success);
    EXPECT_EQ(rules.Check("c"), AdCause::DisabledScene);
    // The empty entry in "a||b" does not allow a request without a scene.
    EXPECT_EQ(rules.Check(""), AdCause::DisabledScene);
    // For "a" the later entry wins, 20 over 10. "b" has no gap and "c" no number, so both take the
    // general 120. "d" is raised from 2 to 5 and "e" lowered from 1000 to 600.
    for (auto [scene, gap] : {std::pair("a", 20), {"b", 120}, {"c", 120}, {"d", 5}, {"e", 600}})
        EXPECT_EQ(rules.GetSceneImpGapInSeconds(scene), gap) << scene;
    EXPECT_EQ(InterstitialRules().Check("a"), AdCause::DisabledScene);
    // A present time before the installation makes the elapsed time negative; the free period is
    // then skipped instead of blocking ads until the clock catches up.
    engine::Clock::SetUnixMs(installed - 86'400'000);
    EXPECT_EQ(rules.Check("a"), AdCause::Success) << "the clock was wrong at the first start";
}

// ---- Reports

struct AdReportsTest : AdsPlayer
{
    AdReportsTest() { StartAnalytics(); }

    // Separate from the constructor because a test that restarts the app has to repeat these steps
    // before it starts the ads again.
    void StartAnalytics()
    {
        engine::Clock::SetUnixMs(1'780'000'000'000); // from now on, it advances with the simulated time
        KivoSdk::SetAppEnv({});
        KivoAnalytics::Instance().Initialize();
        ConsentManager::Instance().RefreshConsents();
    }

    // The parameters with which an event was logged last, with its times in seconds.
    KivoMap LatestReport(const std::string& event) const
    {
        const std::string reports = player.Reports();
        // Searching from the end finds the latest of several equal events. If there is none, the
        // returned map is empty.
        const size_t name = reports.rfind("> " + event + " {");
        KivoMap parameters;
        if (name != reports.npos)
            engine::FromJson(
                reports.substr(reports.find('{', name), reports.find('\n', name) - reports.find('{', name)),
                parameters);
        return parameters;
    }
};

// An ad whose events the test sends.
struct SilentAd : Ads
{
    // The requests below finish at once and dispatch no event, so loading, display and closing
    // take place in the reports just when a test says so.
    SilentAd() : Ads(AdType::Interstitial) {}
    engine::Future<AdCause> RequestLoad() override { co_return AdCause::Success; }
    engine::Future<AdCause> RequestShow(std::string) override { co_return AdCause::Success; }
    engine::Future<bool> RequestHide() override { co_return false; }
    engine::Future<AdState> GetState() override { co_return AdState::Loaded; }
};
struct SilentAdsSdk : KivoAdsSdk
{
    std::shared_ptr<SilentAd> ad = std::make_shared<SilentAd>();
    int failingInits = 0;

    engine::Future<bool> InitSdk(KivoUser) override
    {
        co_await engine::RealSeconds(1);
        // Counts down before comparing: with 2, the first two calls see 1 and 0 and fail, and the
        // third sees -1 and succeeds. The default of 0 succeeds at once.
        co_return --failingInits < 0;
    }
    engine::Future<std::shared_ptr<Ads>> GetAds(AdType, std::string) override { co_return ad; }
    engine::Future<KivoValue> Invoke(std::string, KivoValue) override { co_return KivoValue(); }
};

TEST_F(AdReportsTest, LogsEachStepOfAnInterstitial)
{
    Start();
    Controller().CheckAndShowInterstitialAd("next_stage");
    player.Wait(2);
    // The first request finds no loaded ad and logs just an opportunity; after two seconds of
    // loading, this one leads to an impression. Closing that ad starts the next load.
    Controller().CheckAndShowInterstitialAd("next_stage");
    player.Wait(7);
    std::string events;
    std::istringstream lines(player.Reports());
    for (std::string line; std::getline(lines, line);)
        if (size_t name = line.find("> ");
            line.find("> iads") != line.npos || line.find("> ad_") != line.npos)
            events += line.substr(name + 2, line.find(" {") - name - 2) + " ";
    EXPECT_EQ(events, "ad_opportunity iads_load iads_loaded ad_opportunity iads_imp ad_impression iads_paid "
                      "iads_close iads_load iads_loaded ");
    // The text stops before the value of the trace id, so that value is not compared.
    const std::string imp =
        R"(iads_imp {"ad_platform":"MOCK","ad_source":"Test","ad_unit_name":"mock_banner_id",)"
        R"("ad_creative_id":"unknown","review_creative_id":"unknown","ad_placement":"unknown",)"
        R"("sa_unit_id":"default","ad_trace_id":)";
    EXPECT_NE(player.Reports().find(imp), std::string::npos) << player.Reports();
}

TEST_F(AdReportsTest, OpportunitiesTellTheirSessionAndTheJavaHeap)
{
    struct Phone : IDeviceAgent
    {
        KivoDeviceInfo GetDeviceInfo() override { return {}; }
        // In bytes, whereas the report uses kilobytes: 8192 becomes 8 and 4096 becomes 4. The used
        // ratio relates to the maximum, (4096 - 2048) / 8192 = 0.25.
        JvmHeap GetJvmHeap() override { return {.Max = 8192, .Total = 4096, .Free = 2048}; }
    };
    PlatformServices::Register<IDeviceAgent>(std::make_shared<Phone>());
    AdReports::LogWaiting(AdType::Native, "home", 7, 1'700'000'000'000);
    AdReports::LogOpportunity(AdType::Rewarded, "home", AdCause::Success, 20, 8, true);
    EXPECT_EQ(player.Reports(),
              R"([EVENT] <--K---> ad_opportunity_waiting {"item_name":"[7]#native#home#1700000000000",)"
              R"("ad_format":"NATIVE","scene":"home","seq":7,"ad_ready":"false"})"
              "\n"
              R"([EVENT] <--K---> ad_opportunity {"item_category":"preload_success","ad_format":"REWARDED",)"
              R"("scene":"home","duration":20,"seq":8,"ad_ready":"true","jvm_heap_max_kb":8,)"
              R"("jvm_heap_total_kb":4,"jvm_heap_used_ratio":0.25})"
              "\n");
}

TEST_F(AdReportsTest, TruncatesLongTextsBetweenCharacters)
{
    auto sdk = std::make_shared<SilentAdsSdk>();
    Start(sdk);
    // InitSdk takes one second, so events are sent after slightly more than that.
    player.Wait(1.1f);
    const std::string almost(95, 'a');
    // In UTF-8 the emoji takes four bytes and would end at byte 99, so it is dropped whole. The
    // "ä" takes two, ends at byte 97 and stays, while the "b" at byte 98 is cut.
    sdk->ad->DispatchEvent(AdEvent::AdHidden, {{"ad_creative_id", almost + "😀"}});
    sdk->ad->DispatchEvent(AdEvent::AdHidden, {{"ad_creative_id", almost + "äb"}});
    EXPECT_NE(player.Reports().find("\"" + almost + "\""), std::string::npos);
    EXPECT_NE(player.Reports().find("\"" + almost + "ä\""), std::string::npos);
}

TEST_F(AdReportsTest, DurationOfAShowBeginsWithTheDisplay)
{
    auto sdk = std::make_shared<SilentAdsSdk>();
    Start(sdk);
    player.Wait(1.1f);
    sdk->ad->Show("next_stage");
    player.Wait(2);
    sdk->ad->DispatchEvent(AdEvent::AdDisplayed, {});
    player.Wait(3);
    sdk->ad->DispatchEvent(AdEvent::AdHidden, {});
    // Durations are in milliseconds: three seconds since AdDisplayed give 3000, and the two
    // seconds between Show and the display are not counted.
    EXPECT_NEAR(LatestReport("iads_close")["duration"].ToInt(), 3000, 50);
}

TEST_F(AdReportsTest, DurationOfTheStartIsThatOfTheLatestAttempt)
{
    auto sdk = std::make_shared<SilentAdsSdk>();
    sdk->failingInits = 2;
    AdsManager::Instance().Prepare(sdk);
    player.Wait(5); // until a user is signed in
    NetworkUtils::Instance().RefreshConnectivityStatus();
    AccountDataStore::Instance().User.Set(KivoUser{.Uid = "player"});
    AdsManager::Instance().Initialize();
    player.Wait(20);
    const KivoMap retry = LatestReport("kivosdk_ads");
    EXPECT_EQ(retry["item_category"].ToText(), "re_init");
    // Latency includes the five seconds before the sign-in and the failed attempts with the pauses
    // between them; duration covers just the one second of the latest InitSdk.
    EXPECT_NEAR(retry["latency"].ToInt(), 5000 + 17'000, 200);
    EXPECT_NEAR(retry["duration"].ToInt(), 1000, 50);
}

TEST_F(AdReportsTest, NextStartReportsHowSoonAdsWereAvailable)
{
    auto sdk = std::make_shared<SilentAdsSdk>();
    Start(sdk);
    player.Wait(3);
    // The ad is ready for four seconds and then for two before it is displayed, which adds up to
    // the 6 expected after the restart.
    for (const float readySeconds : {4, 2})
    {
        sdk->ad->DispatchEvent(AdEvent::AdLoaded, {});
        player.Wait(readySeconds);
        sdk->ad->DispatchEvent(AdEvent::AdDisplayed, {});
    }
    // The first restart reports the session above. The second reports the one begun by the first,
    // which ended after 0.1 seconds without any ad event, so its figures are all 0.
    for (const int ready : {6, 0})
    {
        Restart();
        StartAnalytics();
        Start(std::make_shared<SilentAdsSdk>());
        player.Wait(0.1f);
        std::string figures;
        const std::string reports = player.Reports();
        KivoMap parameters;
        const size_t begin = reports.rfind("{\"item_category\":\"ads_audit\"");
        engine::FromJson(reports.substr(begin, reports.find('\n', begin) - begin), parameters);
        // Milliseconds are rounded to whole seconds to absorb the small deviations of simulated
        // frames; the category is a text and turns into 0.
        for (const auto& [name, value] : parameters)
            figures += name + ":" + std::to_string(std::lround(value.ToDouble() / 1000)) + " ";
        EXPECT_EQ(figures, ready ? "item_category:0 ar_ci:6 ar_cr:0 ar_cn:0 si_il:3 ap_il:3 ai_il:3 si_rl:0 "
                                   "ap_rl:0 ai_rl:0 si_nl:0 ap_nl:0 ai_nl:0 ai_ad:1 "
                                 : "item_category:0 ar_ci:0 ar_cr:0 ar_cn:0 si_il:0 ap_il:0 ai_il:0 si_rl:0 "
                                   "ap_rl:0 ai_rl:0 si_nl:0 ap_nl:0 ai_nl:0 ai_ad:0 ");
    }
}

TEST_F(AdReportsTest, OpportunityWithoutASceneHasThatOfTheController)
{
    Start();
    player.Wait(1);
    // The refusing condition keeps an ad from being shown, yet the opportunity is still logged. An
    // empty scene falls back to the controller's, and to "Unknown" if that is empty too.
    Controller().CheckAndShowInterstitialAd("", [] { return false; });
    EXPECT_EQ(LatestReport("ad_opportunity")["scene"].ToText(), "GameViewScene");
    AdsController("").CheckAndShowInterstitialAd("", [] { return false; });
    EXPECT_EQ(LatestReport("ad_opportunity")["scene"].ToText(), "Unknown");
}

} // namespace
} // namespace sdk
