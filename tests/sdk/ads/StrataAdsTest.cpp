/*
 * Runs the SDK's ads against a simulated phone and checks what the player gets, what is reported
 * and what is logged. Requests from the SDK pass through HandleRequest(), which records them and
 * can answer in the phone's place; events travel back through SendEvent(), which can lose, repeat
 * or renumber them. A test sets these switches, lets time pass with player.Wait() and then looks
 * at the outcome, so a switch must be set before the wait in which it should work. The
 * configuration tests at the end answer the creation of ads themselves, to see which configuration
 * the SDK sends.
 */
#include "AdsPlayer.h"

#include "engine/host/Files.h"
#include "kit/WebServer.h"
#include "sdk/ads/bridge/StrataAdsException.h"
#include "sdk/ads/runtime/AxonEventTrackingTransmitter.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/device/PlatformUtils.h"
#include "sdk/core/start/KivoSdk.h"

// Tests of the channel messages between the SDK and the phone's ads.
namespace sdk
{

using StrataAds::StrataAdsException;

namespace
{
struct StrataAdsTest : AdsPlayer
{
    std::map<std::string, KivoValue> responses; // override the phone's responses
    std::map<std::string, KivoValue> requests;  // latest arguments by method
    int repetitions = 1;                        // how often each event is sent
    std::string lostType;                       // the next event of this type gets lost
    KivoValue lostEvent;                        // the latest
    int traceIds = 1000;                        // how many the phone has; it uses them in turn
    std::string preloadsAt;                     // after this event of an ad, the phone has loaded the next

    // Records the arguments before it looks for an override, so a test can also inspect requests
    // that it answers itself. An overridden request never reaches the simulated phone, whose ads
    // therefore stay as they were.
    KivoValue HandleRequest(const KivoValue& payload) override
    {
        const std::string method = payload["method"].ToText();
        requests[method] = payload["args"];
        auto other = responses.find(method);
        return other == responses.end() ? AdsPlayer::HandleRequest(payload) : other->second;
    }
    // Loses, renumbers or repeats an event on its way to the SDK. The check for a lost event comes
    // first, so such an event is dropped entirely, whatever the number of repetitions.
    void SendEvent(KivoValue event) override
    {
        const std::string type = event["type"].ToText();
        // Clearing lostType limits the loss to one event. It also tells a test that the loss has
        // happened, which BannerLoadsAgainIfItsEventGetsLost relies on.
        if (type == lostType)
            return lostType.clear(), void(lostEvent = event);
        auto send = [&](const std::string& type, long long traceId) {
            // Works on copies of the event and its ad, so that each call of send() starts from the
            // event as the phone sent it.
            KivoMap changed = *event.If<KivoMap>();
            if (const KivoMap* found = changed["ad"].If<KivoMap>())
            {
                KivoMap ad = *found;
                // Trace ids run from 1 to traceIds and then start again. With two ids, 1 becomes
                // 2, 2 becomes 1 and 3 becomes 2. The new context holds nothing but this id.
                ad.Set("context", KivoMap{{"ad_trace_id", traceId % traceIds + 1}});
                changed.Set("ad", ad);
            }
            changed.Set("type", type);
            AdsPlayer::SendEvent(changed);
        };
        const long long traceId = event["ad"]["context"]["ad_trace_id"].ToInt();
        for (int i = 0; i < repetitions; ++i)
            send(type, traceId);
        // The early load goes straight to the base class, so it can't trigger another one even if
        // preloadsAt is "onAdLoaded". The distance of 100 gives it another trace id than the
        // current ad: with 1000 ids, 5 becomes 6 and its successor 106. With three ids they also
        // differ, as 100 % 3 is 1.
        if (type == preloadsAt)
            send("onAdLoaded", traceId + 100);
    }

    // Notifies the SDK directly instead of through SendEvent(), so the event is neither lost,
    // repeated nor renumbered: it arrives once, with 99 as its trace id.
    void SendDisplayed(long long engineId, const std::string& adType, const std::string& unit)
    {
        host->Notify("ads.event.relay", KivoMap{{"type", "onAdDisplayed"},
                                                {"ad", KivoMap{{"engine_id", engineId},
                                                               {"ad_type", adType},
                                                               {"ad_platform", "MAX"},
                                                               {"ad_unit_id", unit},
                                                               {"revenue", 0},
                                                               {"context", KivoMap{{"ad_trace_id", 99}}}}}});
    }

    // Tests that read the reports call this before Start(), as it initializes the analytics and
    // refreshes the consents.
    void SetAppEnv(AppSpec app)
    {
        KivoSdk::SetAppEnv({std::move(app)});
        KivoAnalytics::Instance().Initialize();
        ConsentManager::Instance().RefreshConsents();
    }
    int CountReports(const std::string& event) const
    {
        // The mark includes what stands before and after the name in a report line, so only whole
        // names count: "rads_rewarded" isn't found in "first_rads_rewarded".
        const std::string reports = player.Reports(), mark = "> " + event + " ";
        int count = 0;
        for (size_t at = 0; (at = reports.find(mark, at)) != reports.npos; ++at)
            ++count;
        return count;
    }
};

// Each event arrives three times, yet a show must give one reward and one report of each kind. The
// total is compared after every show, so a late duplicate of the first would be noticed in the
// second.
TEST_F(StrataAdsTest, IgnoresDuplicateEvents)
{
    SetAppEnv({});
    repetitions = 3;
    Start();
    player.Wait(2);
    int rewards = 0;
    for (int shows = 1; shows <= 2; ++shows)
    {
        Controller().CheckAndShowRewarded("revive", [&] { ++rewards; });
        player.Wait(10);
        EXPECT_EQ(rewards, shows);
        EXPECT_EQ(CountReports("rads_paid"), shows);
        EXPECT_EQ(CountReports("rads_rewarded"), shows);
    }
    // Stays at one after two shows, unlike the reports counted in the loop.
    EXPECT_EQ(CountReports("first_rads_rewarded"), 1);
}

// The rewarded ad and the interstitial both send trace id 99. If ids were compared without regard
// to the format, the second event would pass for a duplicate and one of the two impressions would
// be missing.
TEST_F(StrataAdsTest, TraceIdsNeedOnlyBeUniquePerFormat)
{
    SetAppEnv({});
    Start();
    Controller().CheckAndShowInterstitialAd("next_stage");
    player.Wait(2);
    for (const auto& [id, ad] : ads->All())
        SendDisplayed(id, ad.format, ad.unit);
    player.Wait(0.1f);
    EXPECT_EQ(CountReports("rads_imp"), 1);
    EXPECT_EQ(CountReports("iads_imp"), 1);
}

// A loaded event for the next ad must not disturb the show of the current one, whether it comes
// right after the current one's own loaded event or while that is on screen.
TEST_F(StrataAdsTest, NextAdMayBeLoadedBeforeOneHasClosed)
{
    preloadsAt = "onAdLoaded";
    Start();
    // The new value is set at the end of a round and holds for the following one. So the first
    // show runs with "onAdLoaded", the second with "onAdDisplayed", and the empty text only ends
    // the list.
    for (const char* next : {"onAdDisplayed", ""})
    {
        player.Wait(2);
        auto watched = Controller().CheckAndShowRewarded("revive");
        player.Wait(7);
        EXPECT_EQ(CauseOf(watched), "Success") << preloadsAt;
        preloadsAt = next;
    }
}

// The show has to end by the phone's failure event. Half a second is far less than the time after
// which ShowFailsIfTheAdNeverAppears gives up, so a timeout can't be the cause here.
TEST_F(StrataAdsTest, FailedAdEndsAtOnceAlthoughTheNextIsLoaded)
{
    preloadsAt = "onAdLoaded";
    ads->simulateOutcome = [](const phone::TestAds::Ad&) {
        return phone::TestAds::SimulatedOutcome{.isDisplayed = false};
    };
    Start();
    player.Wait(2);
    auto failed = Controller().CheckAndShowRewarded("revive");
    player.Wait(0.5f);
    EXPECT_EQ(CauseOf(failed), "DisplayFailed");
}

TEST_F(StrataAdsTest, AdEndsAtOnceAlthoughTheNextIsLoadedAndAnEventGotLost)
{
    preloadsAt = "onAdLoaded";
    Start();
    player.Wait(2);
    // Set only after the ad has loaded, so that the displayed event of this very show is the one
    // that vanishes. The show must still succeed from the events that follow.
    lostType = "onAdDisplayed";
    auto watched = Controller().CheckAndShowRewarded("revive");
    player.Wait(6);
    EXPECT_EQ(CauseOf(watched), "Success");
}

// Five shows in a row use up the few ids, so later ads carry ids that earlier ones had. An SDK
// that remembered old ids for good would take their events for duplicates and withhold the reward.
TEST_F(StrataAdsTest, TraceIdsMayRecur)
{
    Start();
    int rewards = 0, shows = 0;
    // The second round needs three ids because of the early load: its id is 100 further on, which
    // with two ids would be the same as that of the ad on screen. Rewards and shows add up over
    // both rounds, to ten.
    for (const auto& [count, event] : {std::pair(2, ""), {3, "onAdDisplayed"}})
    {
        traceIds = count;
        preloadsAt = event;
        for (int i = 0; i < 5; ++i)
        {
            player.Wait(20);
            Controller().CheckAndShowRewarded("revive", [&] { ++rewards; });
            player.Wait(10);
            EXPECT_EQ(rewards, ++shows) << count;
        }
    }
}

// The phone claims that the ad is showing but sends no event, since the overridden request never
// reaches it. The SDK must give up by itself, between 9.5 and 10.5 seconds after the call.
TEST_F(StrataAdsTest, ShowFailsIfTheAdNeverAppears)
{
    Start();
    player.Wait(2);
    responses = {{"showRewardedAd", true}, {"getRewardedAdState", "showing"}};
    auto shown = Controller().CheckAndShowRewarded("revive");
    player.Wait(9.5f);
    EXPECT_EQ(CauseOf(shown), "still open");
    player.Wait(1);
    EXPECT_EQ(CauseOf(shown), "DisplayFailed");
}

// A refused show leaves no banner, and five seconds of waiting don't bring one. The next pause and
// resume must start afresh instead of taking the banner for shown already.
TEST_F(StrataAdsTest, FailedBannerIsShownOnTheNextPage)
{
    Start();
    responses["showBannerAd"] = false;
    Controller().BannerProcessResumed();
    player.Wait(5);
    EXPECT_EQ(screen->banner, "none");
    responses.clear();
    Controller().BannerProcessPaused();
    player.Wait(2);
    Controller().BannerProcessResumed();
    player.Wait(2);
    EXPECT_EQ(screen->banner, "shown");
}

// The first load fails and the event that says so is lost, so the SDK waits for an answer that
// won't come. It has to ask again on its own, which takes more than 50 but less than 100 seconds.
TEST_F(StrataAdsTest, BannerLoadsAgainIfItsEventGetsLost)
{
    Start();
    player.Wait(2);
    lostType = "onAdLoadFailed";
    ads->simulateOutcome = [&](const phone::TestAds::Ad&) {
        // Loads fail until the failure event has been swallowed, which empties lostType. From then
        // on they succeed, so the banner's appearance depends only on the SDK trying again.
        return phone::TestAds::SimulatedOutcome{.isFilled = lostType.empty()};
    };
    Controller().BannerProcessResumed();
    player.Wait(50);
    EXPECT_EQ(screen->banner, "none");
    player.Wait(50);
    EXPECT_EQ(screen->banner, "shown");

    host->Notify("ads.event.relay", lostEvent); // the banner on screen can't load its next ad
    // The failure now reaches the SDK late, while a banner is visible. After a long wait, hiding
    // and showing must still work, so the event may not make the SDK forget the banner it has.
    player.Wait(100);
    Controller().BannerProcessPaused();
    player.Wait(1);
    EXPECT_EQ(screen->banner, "hidden");
    Controller().BannerProcessResumed();
    player.Wait(1);
    EXPECT_EQ(screen->banner, "shown");
}

// Here the load succeeds but the SDK isn't told. The banner has to turn up within 80 seconds
// without that event.
TEST_F(StrataAdsTest, BannerAppearsIfItsLoadedEventGetsLost)
{
    Start();
    player.Wait(2);
    lostType = "onAdLoaded";
    Controller().BannerProcessResumed();
    player.Wait(80);
    EXPECT_EQ(screen->banner, "shown");
}

// After a refused hide the banner is still on screen although its page is gone. A later pause must
// send the request again rather than assume that the banner is hidden.
TEST_F(StrataAdsTest, RetriesToHideABanner)
{
    Start();
    Controller().BannerProcessResumed();
    player.Wait(2);
    responses["hideBannerAd"] = false;
    Controller().BannerProcessPaused();
    player.Wait(0.2f);
    EXPECT_EQ(screen->banner, "shown");
    responses.clear();
    // Resume and pause follow each other without a wait, so the hide must also win when it comes
    // directly after a show.
    Controller().BannerProcessResumed();
    Controller().BannerProcessPaused();
    player.Wait(0.2f);
    EXPECT_EQ(screen->banner, "hidden");
}

// Sends malformed and irrelevant events while a rewarded ad is open. Each must cause exactly the
// expected error or none, and the ad must go on to its normal end.
TEST_F(StrataAdsTest, InvalidEventsAreLoggedAndIgnored)
{
    // This ad is valid as it stands, with its platform in lower case and its revenue as text: one
    // case sends it unchanged with onAdRevenuePaid and expects no error. So each changed copy
    // fails for its one change only.
    const KivoMap ad{{"engine_id", 2},
                     {"ad_type", "Rewarded"},
                     {"ad_platform", "max"},
                     {"ad_unit_id", "a"},
                     {"revenue", "0.5"}};
    auto without = [&](const char* name) {
        KivoMap rest = ad;
        rest.Remove(name);
        return KivoValue(rest);
    };
    auto with = [&](const char* name, KivoValue value) {
        KivoMap changed = ad;
        changed.Set(name, std::move(value));
        return KivoValue(changed);
    };
    // Some payloads aren't even maps, or have no type. They are dropped without an error, as are
    // unknown event types and an engine id that belongs to no ad.
    struct
    {
        KivoValue event;
        const char* loggedError; // null: ignored silently
    } cases[]{
        {KivoMap{{"type", "onAdHidden"}}, "Map中缺少必要的键: engine_id"},
        {KivoMap{{"type", "onAdHidden"}, {"ad", without("revenue")}}, "Map中缺少必要的键: revenue"},
        {KivoMap{{"type", "onAdHidden"}, {"ad", with("ad_type", "banner")}},
         "AdType is not a valid enum value"},
        {KivoMap{{"type", "onAdHidden"}, {"ad", with("ad_platform", "MOON")}},
         "AdPlatformType is not a valid enum value"},
        {KivoMap{{"type", "onAdHidden"}, {"ad", with("engine_id", "x")}}, "engine_id is not a number: x"},
        {KivoMap{{"type", "onAdRevenuePaid"}, {"ad", with("revenue", "a lot")}},
         "revenue is not a number: a lot"},
        {KivoMap{{"type", "onAdLoadFailed"}, {"ad", ad}}, "从Map转换到LoadFailedInfo失败"},
        {KivoMap{{"type", "onAdHidden"}, {"ad", with("engine_id", 77)}}, nullptr},
        {KivoMap{{"type", "onAdRevenuePaid"}, {"ad", ad}}, nullptr},
        {KivoMap{{"type", "onBannerAdExpanded"}}, nullptr},
        {KivoMap(), nullptr},
        {"onAdHidden", nullptr},
        {{}, nullptr},
    };
    Start();
    player.Wait(2);
    // The ad is opened first because a faulty "onAdHidden" that got through could then close it,
    // which the check after the loop would show.
    auto watched = Controller().CheckAndShowRewarded("revive");
    player.Wait(1);
    for (const auto& [event, loggedError] : cases)
    {
        SCOPED_TRACE(engine::ToJson(event));
        host->Notify("ads.event.relay", event);
        player.Wait(0.1f);
        // Errors() empties the list it returns, so the count concerns this event alone. Elsewhere
        // a call whose result isn't used discards errors that the test expects.
        const std::vector<std::string> errors = player.Errors();
        ASSERT_EQ(errors.size(), loggedError ? 1 : 0);
        if (loggedError)
            EXPECT_NE(errors[0].find(loggedError), std::string::npos) << errors[0];
    }
    // About 2.3 seconds have passed since the call: one before the loop and a tenth for each of
    // the 13 cases. The ad ends only in the wait that follows.
    EXPECT_EQ(CauseOf(watched), "still open");
    player.Wait(5);
    EXPECT_EQ(CauseOf(watched), "Success");
}

// Answers with a negative id, an id given as text and a state given as a number. The first show
// ends as "FakeAds"; once the creation is answered properly, the same call must succeed, so the
// failure may not be kept.
TEST_F(StrataAdsTest, InvalidResponsesCanBeRetried)
{
    responses = {{"createRewardedAd", -1}, {"createBannerAd", "7"}, {"getInterstitialAdState", 7}};
    Start();
    player.Wait(2);
    auto first = Controller().CheckAndShowRewarded("revive");
    player.Wait(1);
    EXPECT_EQ(CauseOf(first), "FakeAds");
    EXPECT_NE(player.Errors()[0].find("原生 SDK 创建广告引擎失败"), std::string::npos);
    responses.erase("createRewardedAd");
    auto second = Controller().CheckAndShowRewarded("revive", {}, [](auto loaded) { return loaded; });
    // This ad is created only now, so the wait has to cover its loading as well as the watching.
    player.Wait(9);
    EXPECT_EQ(CauseOf(second), "Success");
}

// An exception from the device agent may cost the device info, but not the ads: the rewarded ad
// must still load.
TEST_F(StrataAdsTest, StartsWithoutDeviceInfo)
{
    struct Device : IDeviceAgent
    {
        KivoDeviceInfo GetDeviceInfo() override { throw std::runtime_error("no activity"); }
    };
    PlatformServices::Register<IDeviceAgent>(std::make_shared<Device>());
    Start();
    player.Wait(2);
    EXPECT_EQ(LatestAd("Rewarded").state, "loaded");
    player.Errors();
}

// The ads are prepared but never started. The task must finish with a null pointer, so that
// callers don't wait for ads that won't come.
TEST_F(StrataAdsTest, GetAdsReturnsNullBeforeInitialization)
{
    AdsManager::Instance().Prepare(std::make_shared<KivoStrataAds>());
    auto ads = AdsManager::Instance().GetAds(AdType::Rewarded);
    player.Wait(0.1f);
    EXPECT_EQ(ads.Result(), std::shared_ptr<Ads>());
    player.Errors();
}

TEST_F(StrataAdsTest, DestroysAdsThatFailToInitialize)
{
    // Fails only the initialization and passes other requests on. The rewarded ad is thus created
    // first, and its empty state at the end shows that it was removed again.
    host->AddMainThreadHandler("ads.invoke", [this](const KivoValue& payload) {
        if (payload["method"].ToText() == "initializeRewardedAd")
            throw RemoteCallException({"unhandled", "busy", {}});
        return HandleRequest(payload);
    });
    Start();
    player.Wait(2);
    player.Errors();
    EXPECT_EQ(LatestAd("Rewarded").state, "");
}

// An empty message leaves just the text of the error code, without a colon. Context and inner
// exception get a line of their own, and only if there are any.
TEST(StrataAdsExceptionTest, TextHasContextAndInnerException)
{
    using enum StrataAds::StrataAdsErrorCode;
    EXPECT_STREQ(StrataAdsException(AdDestroyed, "").what(), "[AdDestroyed] 广告已销毁");
    EXPECT_STREQ(StrataAdsException(AdHandleResultFailed, "no", {{"a", "1"}, {"b", "2"}}, "why").what(),
                 "[AdHandleResultFailed] 未定义错误: no\nContext: a=1, b=2\nInnerException: why");
}

// ---- Requests to the phone

TEST_F(StrataAdsTest, KeysAreSentButNotLogged)
{
    AppSpec app;
    app.AdsProfile.MaxSdkKey.Android = "SECRET-1";
    app.AdsProfile.TradPlusCreativeKey.Android = "SECRET-2";
    // The profiles are tidied before they are sent. The id loses its blanks, the negative timeout
    // becomes 10000, the innermost list comes out empty and "yes" is left out, as are the entry
    // with an empty id and the one that is no map.
    app.RemoteConfigDefaults["strata_ads_client_bidder_profiles"].text =
        R"([{"id": " b ", "default_timeout_ms": -5,
             "config": {"app_key": "SECRET-3", "n": [[[[[[[[[[1, [2]]]]]]]]]]], "yes": true}},
            {"id": ""}, 7])";
    SetAppEnv(app);
    // Logs at the most detailed level, since a key that is missing from a terse log would prove
    // little.
    Log::Init("test", 1'000'000, 1, LogLevel::Verbose, LogLevel::Verbose);
    Start();
    player.Wait(2);
    KivoValue profile;
    engine::FromJson(requests["initialize"]["profileJson"].ToText(), profile);
    EXPECT_EQ(engine::ToJson(profile["ad_platforms"]), R"(["MOCK"])");
    EXPECT_EQ(profile["max_sdk_key"].ToText(), "SECRET-1");
    EXPECT_EQ(profile["user_id"].ToText(), "player");
    EXPECT_TRUE(profile["uid2_token"].IsNull());
    EXPECT_EQ(engine::ToJson(profile["client_bidder_profiles"]),
              R"([{"id":"b","default_timeout_ms":10000,)"
              R"("config":{"app_key":"SECRET-3","n":[[[[[[[[[[1,[]]]]]]]]]]]}}])");
    const std::string log = engine::Files::Read(player.folder.path + "/logs/kivosdk.log").value_or("");
    // Shows that the profile was logged at all. Without this, the next check would also pass on an
    // empty or missing log.
    EXPECT_NE(log.find("max_sdk_key"), log.npos);
    EXPECT_EQ(log.find("SECRET"), log.npos);
}

// The app's commands take loose arguments, while the phone gets fixed names and JSON text. Missing
// mock values are filled in, enable_mock is true even if the app says false, names are trimmed,
// and a platform may be given by name in any case or by number.
TEST_F(StrataAdsTest, ConvertsCommandsForTheNativeSide)
{
    Start();
    player.Wait(2);
    AdsManager& manager = AdsManager::Instance();
    manager.Invoke("setMockAdsConfig", KivoMap{{"banner_revenue", 0.5}, {"enable_mock", false}});
    manager.Invoke("TrackEvent", KivoMap{{"name", " level_end "}, {"params", KivoMap{{"level", 3}}}});
    manager.Invoke("updateOrientation", 1);
    manager.Invoke("openDebugger", "admob");
    player.Wait(0.1f);
    EXPECT_EQ(requests["setMockAdsConfig"]["configJson"].ToText(),
              R"({"enable_mock":true,"force_load_failed":false,"reward_revenue":0.0,)"
              R"("interstitial_revenue":0.0,"banner_revenue":0.5,"mrec_revenue":0.0})");
    EXPECT_EQ(engine::ToJson(requests["axonTrackEvent"]),
              R"({"name":"level_end","paramsJson":"{\"level\":3}"})");
    EXPECT_EQ(engine::ToJson(requests["updateOrientation"]), R"({"orientation":1})");
    EXPECT_EQ(engine::ToJson(requests["openDebugger"]), R"({"platform":"ADMOB"})");
    manager.Invoke("openDebugger", 4);
    player.Wait(0.1f);
    EXPECT_EQ(engine::ToJson(requests["openDebugger"]), R"({"platform":"MAX"})");
    // Emptied so that the check below proves that the invalid argument led to no request at all,
    // only to an error.
    requests.clear();
    manager.Invoke("setMockAdsConfig", "banner_revenue");
    player.Wait(0.1f);
    EXPECT_TRUE(requests.empty());
    EXPECT_EQ(player.Errors().size(), 1u);
}

// Once the command is withdrawn, the ad must load within three seconds without being asked for
// again.
TEST_F(StrataAdsTest, TestAdsFailToLoadOnCommand)
{
    SetAppEnv({});
    Start();
    AdsManager::Instance().Invoke("setMockAdsConfig", KivoMap{{"force_load_failed", true}});
    player.Wait(2);
    EXPECT_EQ(CountReports("rads_failed"), 1);
    EXPECT_EQ(LatestAd("Rewarded").state, "idle");
    AdsManager::Instance().Invoke("setMockAdsConfig", KivoMap{{"force_load_failed", false}});
    player.Wait(3);
    EXPECT_EQ(LatestAd("Rewarded").state, "loaded");
}

TEST_F(StrataAdsTest, AxonEventsWaitForTheAdsSdk)
{
    // The three converters cover a new name, an empty one, which keeps the event's own name, and a
    // blank one, which suppresses the event.
    EventTransmitStrategy strategy{
        .ExplicitEvents = {{"level_end", {.NameConvertor = [](const std::string&) { return "goal"; }}},
                           {"revive", {.NameConvertor = [](const std::string&) { return ""; }}},
                           {"secret", {.NameConvertor = [](const std::string&) { return " "; }}}}};
    KivoAnalytics::Instance().RegisterTransmitter(std::make_shared<AxonEventTrackingTransmitter>(strategy));
    SetAppEnv({});
    KivoAnalytics::Instance().LogEvent("level_end", {{"level", 1}});
    KivoAnalytics::Instance().LogEvent("level_start", {{"level", 2}});
    player.Wait(1);
    // Events logged before the start are held back, not dropped: the first one arrives after
    // Start().
    EXPECT_FALSE(requests.contains("axonTrackEvent"));
    Start();
    player.Wait(1);
    // As requests keeps the latest arguments, this also proves that "level_start" wasn't sent. It
    // was logged after "level_end" and would have replaced it, but the strategy doesn't list it.
    EXPECT_EQ(requests["axonTrackEvent"]["name"].ToText(), "goal");
    EXPECT_EQ(requests["axonTrackEvent"]["paramsJson"].ToText(), R"({"level":1})");
    KivoAnalytics::Instance().LogEvent("level_end", {{"level", 3}});
    player.Wait(0.1f);
    EXPECT_EQ(requests["axonTrackEvent"]["paramsJson"].ToText(), R"({"level":3})");
    KivoAnalytics::Instance().LogEvent("revive");
    KivoAnalytics::Instance().LogEvent("secret");
    player.Wait(0.1f);
    EXPECT_EQ(requests["axonTrackEvent"]["name"].ToText(), "revive")
        << "no new name: the old one; blank: not sent";
}

// The event calls the ad "Native", but its engine id is that of an interstitial. It must count as
// an interstitial's impression and keep the trace id it came with.
TEST_F(StrataAdsTest, InterstitialsReportedAsNativeKeepTheirTraceId)
{
    SetAppEnv({});
    Start();
    Controller().CheckAndShowInterstitialAd("next_stage");
    player.Wait(2);
    const auto ad =
        std::ranges::find(ads->All(), "Interstitial", [](const auto& it) { return it.second.format; });
    SendDisplayed(ad->first, "Native", "i1");
    player.Wait(0.1f);
    EXPECT_EQ(CountReports("iads_imp"), 1);
    EXPECT_NE(player.Reports().find(R"("ad_trace_id":99)"), std::string::npos);
}

TEST_F(StrataAdsTest, ReportsFailedRequests)
{
    SetAppEnv({});
    Start();
    player.Wait(2);
    // Replaced only after the ad has had time to load, so it is the show that fails. The error has
    // to end up in the reports, not just in the log.
    host->AddMainThreadHandler("ads.invoke", [](const KivoValue&) -> KivoValue {
        throw RemoteCallException({"unhandled", "busy", {}});
    });
    Controller().CheckAndShowRewarded("revive");
    player.Wait(0.1f);
    EXPECT_NE(player.Reports().find("展示激励广告时发生错误"), std::string::npos) << player.Reports();
    player.Errors();
}

// Ads of one type are kept apart by their unit: loading, showing or disposing of "i2" leaves the
// usual interstitial alone.
TEST_F(StrataAdsTest, AppMayHaveSeveralAdUnitsOfAType)
{
    Start();
    player.Wait(2);
    AdsManager& manager = AdsManager::Instance();
    const auto usual = manager.GetAds(AdType::Interstitial),
               other = manager.GetAds(AdType::Interstitial, "i2");
    player.Wait(0.1f);
    std::shared_ptr<Ads> ad = other.Result().value();
    EXPECT_NE(ad, usual.Result().value());
    manager.Preload(AdType::Interstitial, "i2");
    player.Wait(2);
    EXPECT_TRUE(ad->IsLoaded());
    EXPECT_FALSE(manager.IsLoaded(AdType::Interstitial)) << "the usual one";
    ad->Show("shop");
    player.Wait(7);
    EXPECT_EQ(ad->Ended().Result(), AdCause::Success);

    const size_t count = ads->All().size();
    ad->Dispose();
    player.Wait(2);
    EXPECT_EQ(ads->All().size(), count - 1);
    const auto next = manager.GetAds(AdType::Interstitial, "i2");
    player.Wait(0.1f);
    // The old ad is still held here, so the new one can't have got its address by chance.
    EXPECT_NE(next.Result().value(), ad);
    // Disposing of the old ad again must not remove its successor, which has the same type and
    // unit.
    ad->Dispose();
    player.Wait(1);
    EXPECT_EQ(manager.GetAds(AdType::Interstitial, "i2").Result(), next.Result());
    const auto unsupported = manager.GetAds(AdType::Mrec);
    player.Wait(0.1f);
    EXPECT_EQ(unsupported.Result(), std::shared_ptr<Ads>());
}

// ---- Configuration of ads on a phone with real ads

struct StrataAdsConfigTest : StrataAdsTest
{
    // Serves a single file and answers 404 to other paths. As a member it exists before the
    // constructor's body runs, which needs its URL.
    engine::WebServer server{[](const std::string& path) {
        return path == "/ads/rewarded.json" ? engine::WebServer::Page("downloaded")
                                            : engine::WebServer::Page("", "404 Not Found");
    }};

    StrataAdsConfigTest()
    {
        // Without launch arguments and with these responses, the SDK sets up real ads instead of
        // test ads. The creation answers with engine id 1, which SendDisplayed() uses later.
        LaunchArgsService::Bundle() = {};
        responses = {{"initialize", true}, {"createRewardedAd", 1}, {"initializeRewardedAd", {}}};
        AppSpec app;
        app.AppDetails.DefaultCdnPrefix = server.url;
        app.AdsProfile.RewardsId.Android = "r1";
        SetAppEnv(app);
    }

    // Returns the configuration with which the rewarded ad was created. The remote config has to
    // be there before Start(), as it says where to download from. The path is put into the JSON
    // unescaped, so it may contain no quotes or backslashes.
    std::string ConfigWith(const std::string& path)
    {
        player.FetchConfig(R"({"strata_ads_engine_profiles": {"rewardedConfigPath": ")" + path + R"("}})");
        Start();
        // The download takes an unknown time, so this polls for up to 20 seconds (100 times 0.2)
        // and stops as soon as the ad is requested.
        for (int i = 0; i < 100 && !requests.contains("createRewardedAd"); ++i)
            player.Wait(0.2f);
        player.Errors();
        return requests["createRewardedAd"]["configJson"].ToText();
    }
};

constexpr const char* DefaultConfig =
    R"({"strategy":0,"sa_unit_id":"default","config":{"ad_platform":"MAX","ad_unit_id":"r1"}})";

TEST_F(StrataAdsConfigTest, DownloadsTheConfig)
{
    EXPECT_EQ(ConfigWith("/ads/rewarded.json"), "downloaded");
}
// Also that of an ad which was made before the remote config came.
TEST_F(StrataAdsConfigTest, EventsHaveTheProfileIdInForce)
{
    // Another id than the rewarded ad's 1, so the event sent below clearly belongs to the ad that
    // was made before the profile came.
    responses["createInterstitialAd"] = 2;
    responses["initializeInterstitialAd"] = {};
    Start();
    player.Wait(20);
    ASSERT_TRUE(requests.contains("createRewardedAd"));
    player.FetchConfig(R"({"strata_ads_engine_profiles": {"profile_id": "p7"}})");
    player.Wait(1);
    AdsManager::Instance().GetAds(AdType::Interstitial);
    player.Wait(1);
    SendDisplayed(1, "Rewarded", "r1");
    player.Wait(0.1f);
    EXPECT_NE(player.Reports().find(R"("profile_id":"p7")"), std::string::npos) << player.Reports();
    player.Errors();
}

// The first config is good, the second isn't even JSON. The path from the first must stay in
// force. It also lacks the leading slash here, and the file is found all the same.
TEST_F(StrataAdsConfigTest, LaterFetchOfTheRemoteConfigMayFail)
{
    for (const char* json :
         {R"({"strata_ads_engine_profiles": {"rewardedConfigPath": "ads/rewarded.json"}})", "damaged"})
    {
        player.FetchConfig(json);
        player.Wait(0.1f);
    }
    Start();
    for (int i = 0; i < 100 && !requests.contains("createRewardedAd"); ++i)
        player.Wait(0.2f);
    EXPECT_EQ(requests["createRewardedAd"]["configJson"].ToText(), "downloaded");
    player.Errors();
}

// The downloaded file holds for the usual unit only. "r2" gets the default with its own id, while
// asking for "r1" by name gives the very ad that is returned without a name.
TEST_F(StrataAdsConfigTest, OtherAdUnitsUseTheirOwnId)
{
    ConfigWith("/ads/rewarded.json");
    AdsManager::Instance().GetAds(AdType::Rewarded, "r2");
    player.Wait(0.1f);
    EXPECT_EQ(requests["createRewardedAd"]["configJson"].ToText(),
              R"({"strategy":0,"sa_unit_id":"default","config":{"ad_platform":"MAX","ad_unit_id":"r2"}})");
    const auto usual = AdsManager::Instance().GetAds(AdType::Rewarded),
               named = AdsManager::Instance().GetAds(AdType::Rewarded, "r1");
    player.Wait(0.1f);
    EXPECT_EQ(usual.Result(), named.Result());
    player.Errors();
}
TEST_F(StrataAdsConfigTest, UsesTheDefaultIfTheFileIsMissing)
{
    EXPECT_EQ(ConfigWith("ads/other.json"), DefaultConfig);
    // The SDK asks three times before it falls back to the default.
    EXPECT_EQ(server.requests, 3);
}
TEST_F(StrataAdsConfigTest, UsesTheDefaultWithoutAPath)
{
    EXPECT_EQ(ConfigWith(""), DefaultConfig);
}

} // namespace
} // namespace sdk
