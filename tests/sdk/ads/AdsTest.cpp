/*
 * Checks the ads SDK on a simulated clock, mostly along the whole path from the controller through
 * the host to the test ads and back. The fixture can hold back events of one type, which a test
 * then sends late or twice, and can make the first initializations fail. Finer questions of order
 * and lifetime use SilentAd, whose events and answers the test supplies itself. Outcomes are
 * compared as the text of their AdCause, with "still open" for a request that hasn't ended; the
 * waits are chosen around the 5 s that a film runs by default.
 */
#include "AdsPlayer.h"

#include "engine/tasks/Clock.h"
#include "engine/tree/Component.h"
#include "engine/tree/Scene.h"
#include "sdk/core/lifecycle/LifecycleController.h"
#include "sdk/core/navigation/Navigator.h"
#include "sdk/core/start/KivoSdk.h"
#include <cmath>
#include <thread>

namespace sdk
{

using engine::Future;
using phone::TestAds;

namespace
{
struct AdsTest : AdsPlayer
{
    std::string droppedType; // type of the events that are dropped
    KivoValue droppedEvent;  // the latest dropped event
    int failingInits = 0;
    std::string initError; // error code of the failing ones; empty: they return false

    void SendEvent(KivoValue event) override
    {
        // Keeps the event instead of passing it on. A test sends it later with
        // AdsPlayer::SendEvent, which goes round this filter.
        if (event["type"].ToText() == droppedType)
            droppedEvent = event;
        else
            AdsPlayer::SendEvent(std::move(event));
    }
    KivoValue HandleRequest(const KivoValue& payload) override
    {
        // The counter falls only for initialize, as the first condition decides all other
        // requests. With failingInits 1 the first try sees 0 and fails, the second sees -1 and
        // reaches the test ads.
        if (payload["method"].ToText() != "initialize" || --failingInits < 0)
            return AdsPlayer::HandleRequest(payload);
        if (!initError.empty())
            throw RemoteCallException({initError, "not now", {}});
        return false;
    }
};

TEST_F(AdsTest, RewardsOnlyWatchedAds)
{
    Start();
    player.Wait(2);
    ASSERT_EQ(LatestAd("Rewarded").state, "loaded");
    auto watched = Controller().CheckAndShowRewarded("revive");
    // The film runs for 5 s: after 4 s the request is open, after 6 s it has succeeded.
    player.Wait(4);
    EXPECT_EQ(CauseOf(watched), "still open");
    player.Wait(2);
    EXPECT_EQ(CauseOf(watched), "Success");
    player.Wait(1.5f);
    EXPECT_EQ(LatestAd("Rewarded").state, "loaded") << "the next one";

    screen->watchesToTheEnd = false;
    auto closed = Controller().CheckAndShowRewarded("revive");
    // Waits 2 s beyond the end of the film, since a reward may still follow the end.
    player.Wait(7);
    EXPECT_EQ(CauseOf(closed), "RewardedFailed");
}

TEST_F(AdsTest, FilmIsNoTripToTheBackground)
{
    // A full-screen ad and a trip to the background both set paused on the device. The app has to
    // tell them apart: under a film it stays in the foreground and is only not resumed.
    LifecycleManager& app = LifecycleManager::Instance();
    app.Init();
    Start();
    player.Wait(2);
    Controller().CheckAndShowRewarded("revive");
    player.Wait(3);
    EXPECT_TRUE(app.CurrentLifecycleSnapshot().isForeground);
    EXPECT_FALSE(app.CurrentLifecycleSnapshot().isResumed) << "the page is covered";
    player.Wait(3);
    EXPECT_TRUE(app.CurrentLifecycleSnapshot().isResumed);
    // The same signal, now with no ad on screen, does mean the background.
    engine::ThisDevice().paused.Set(true);
    player.Wait(0.1f);
    EXPECT_FALSE(app.CurrentLifecycleSnapshot().isForeground);
}

TEST_F(AdsTest, ShowsOneAdAtATime)
{
    // Long enough for all the other requests to fall into the first film, which ends only during
    // the second wait.
    screen->seconds = 30;
    Start();
    player.Wait(2);
    int rewards = 0;
    auto first = Controller().CheckAndShowRewarded("revive", [&] { ++rewards; });
    player.Wait(20);
    auto second = Controller().CheckAndShowInterstitialAd("next_stage");
    // Goes through another controller, so the limit has to hold for the whole program and not for
    // one controller.
    auto third = AdsController("").CheckAndShowRewarded("shop");
    auto rewarded = AdsManager::Instance().GetAds(AdType::Rewarded).Result().value();
    // Asking the ad itself is refused too, and without any waiting.
    EXPECT_EQ(rewarded->Show("shop").Result(), AdCause::Conflict);
    player.Wait(11);
    EXPECT_EQ(CauseOf(second), "Conflict");
    EXPECT_EQ(CauseOf(third), "Conflict");
    EXPECT_EQ(player.Errors().size(), 2);
    EXPECT_EQ(CauseOf(first), "Success");
    EXPECT_EQ(rewards, 1);
}

TEST_F(AdsTest, DetectsTheEndWithoutItsEvent)
{
    // Stays set for the whole test, so none of the films reports its end by itself.
    droppedType = "onAdHidden";
    Start();
    player.Wait(2);
    auto watched = Controller().CheckAndShowRewarded("revive");
    // The film is over after 5 s; the other 12.5 s are for noticing that without the event.
    player.Wait(17.5f);
    EXPECT_EQ(CauseOf(watched), "Success");

    // The old event comes once right after the request and once in the middle of the next film. At
    // that moment droppedEvent still belongs to the film before, because the current one hasn't
    // ended.
    for (const float seconds : {0.f, 2.f})
    {
        auto next = Controller().CheckAndShowRewarded("revive");
        player.Wait(seconds);
        AdsPlayer::SendEvent(droppedEvent);
        player.Wait(17);
        EXPECT_EQ(CauseOf(next), "Success") << "it was the end of the one before";
    }
}

TEST_F(AdsTest, RewardsALongAdWithoutItsDisplayedEvent)
{
    droppedType = "onAdDisplayed";
    // A film may be this long, so a missing displayed event must not make the SDK give it up
    // early.
    screen->seconds = 90;
    Start();
    player.Wait(2);
    auto watched = Controller().CheckAndShowRewarded("revive");
    player.Wait(91);
    EXPECT_EQ(CauseOf(watched), "Success");
}

TEST_F(AdsTest, GrantsALateRewardOnce)
{
    droppedType = "onUserRewarded";
    Start();
    player.Wait(2);
    int rewards = 0;
    auto watched = Controller().CheckAndShowRewarded("revive", [&] { ++rewards; });
    player.Wait(30);
    // The request has ended without success, yet the event that comes now must still call its
    // callback.
    EXPECT_EQ(CauseOf(watched), "RewardedFailed");
    AdsPlayer::SendEvent(droppedEvent);
    player.Wait(0.1f);
    EXPECT_EQ(rewards, 1);

    screen->watchesToTheEnd = false;
    // Both ads are closed without a reward, so droppedEvent stays the old one. After the 2 s the
    // second ad is still in the middle of its 5 s when that event comes again.
    for (const float seconds : {10, 2})
    {
        Controller().CheckAndShowRewarded("revive", [&] { ++rewards; });
        player.Wait(seconds);
    }
    AdsPlayer::SendEvent(droppedEvent);
    player.Wait(0.1f);
    EXPECT_EQ(rewards, 1) << "two ads later";
}

// Also if the ad before was closed too early, so that its reward never comes.
TEST_F(AdsTest, LateRewardIsForItsOwnAd)
{
    // Three ads follow each other: "a" is closed early, "b" is watched but its reward is held
    // back, and "c" is running when the reward of "b" arrives. It must go to "b", neither to "a",
    // which is still without one, nor to "c".
    Start();
    player.Wait(2);
    std::string rewards;
    auto watch = [&](const char* reward) {
        // The letter is captured by value because the callback can run after this lambda has
        // returned, as it does for "b".
        auto result = Controller().CheckAndShowRewarded("shop", [&rewards, reward] { rewards += reward; });
        player.Wait(8);
        return CauseOf(result);
    };
    screen->watchesToTheEnd = false;
    EXPECT_EQ(watch("a"), "RewardedFailed");
    screen->watchesToTheEnd = true;
    droppedType = "onUserRewarded";
    EXPECT_EQ(watch("b"), "RewardedFailed");
    droppedType = "";
    auto next = Controller().CheckAndShowRewarded("shop", [&] { rewards += "c"; });
    // Puts the late event into the film of "c", whose own reward is due only after 5 s.
    player.Wait(2);
    AdsPlayer::SendEvent(droppedEvent);
    player.Wait(0.1f);
    EXPECT_EQ(rewards, "b");
    player.Wait(6);
    EXPECT_EQ(rewards, "bc");
    EXPECT_EQ(CauseOf(next), "Success");
}

TEST_F(AdsTest, ReportsARewardWhoseCallbackThrows)
{
    Start();
    player.Wait(2);
    int reports = 0;
    // Owns the connection to the signal, which has to fire even though the game's own callback
    // throws.
    engine::Service reporter;
    AdsManager::Instance().GetAds(AdType::Rewarded).Result().value()->rewarded.Connect(&reporter, [&] {
        ++reports;
    });
    auto watched = Controller().CheckAndShowRewarded("revive", [] { throw std::runtime_error("no purse"); });
    player.Wait(7);
    EXPECT_EQ(CauseOf(watched), "Success");
    EXPECT_EQ(reports, 1);
    // The exception is reported once and changes nothing in the result.
    EXPECT_EQ(player.Errors().size(), 1);
}

TEST_F(AdsTest, RetriesFailedLoadsWithBackoff)
{
    std::vector<double> loads;
    ads->simulateOutcome = [&](const TestAds::Ad& ad) {
        if (ad.format == "Rewarded")
            loads.push_back(engine::Clock::Real());
        // Each load fails after 0.5 s. Only the times of rewarded ads are recorded, so other
        // formats can't blur the pauses.
        return TestAds::SimulatedOutcome{0.5f, false};
    };
    Start();
    player.Wait(200);
    std::string pauses;
    // Subtracts the 0.5 s that the load itself took: starts at 0 and 2.5 s give a pause of 2.
    // Rounding removes the error of whole frames.
    for (size_t i = 1; i < loads.size(); ++i)
        pauses += std::to_string(std::lround(loads[i] - loads[i - 1] - 0.5)) + " ";
    // Pauses double from 2 s up to a limit of 60 s. These seven and the loads between them take
    // 185.5 s, so the eighth load still fits into the 200 s.
    EXPECT_EQ(pauses, "2 4 8 16 32 60 60 ");

    engine::Clock::SetSpeed(0); // retries use real time
    // The ninth load is due at about 246 s, and this wait reaches 261 s.
    player.Wait(61);
    EXPECT_EQ(loads.size(), 9);
    engine::Clock::SetSpeed(1);
}

TEST_F(AdsTest, RetriesAtOnceWhenTheNetworkReturns)
{
    int loads = 0;
    ads->simulateOutcome = [&](const TestAds::Ad&) {
        ++loads;
        return TestAds::SimulatedOutcome{0.5f, false};
    };
    Start();
    player.Wait(40);
    // Loads start at about 0, 2.5, 7, 15.5 and 32 s.
    EXPECT_EQ(loads, 5) << "the next one is 32 s away";
    SetNetworks({});
    player.Wait(100);
    EXPECT_EQ(loads, 5);
    SetNetworks({NetworkConnection::Mobile});
    // The new series starts with the shortest pause again: a load at 0 s, one at 2.5 s, and the
    // next only at 7 s.
    player.Wait(3.5f);
    EXPECT_EQ(loads, 7) << "at once, and after 2 s";
}

// Responds to requests to load or show it only when the test does.
struct SilentAd : Ads
{
    using Ads::Ads;
    // One future for each load request; the test answers the first with loads[0](cause). The copy
    // returned by RequestLoad shares its state.
    std::vector<Future<AdCause>> loads;
    Future<AdCause> shown;

    Future<AdCause> RequestLoad() override { return loads.emplace_back(); }
    Future<AdCause> RequestShow(std::string) override { return shown; }
    // Stays unanswered, as no test here gives a reply to it.
    Future<bool> RequestHide() override { return {}; }
    Future<AdState> GetState() override { co_return AdState::Created; }
};

TEST_F(AdsTest, EventsMayComeFromAnyThread)
{
    auto ad = std::make_shared<SilentAd>(AdType::Rewarded);
    auto dispatch = [&](std::initializer_list<AdEvent> events) {
        // Joined at once, so the events are dispatched in order and completely before the test
        // goes on, but from a thread other than the one that runs the frames.
        std::thread([&] {
            for (AdEvent event : events)
                ad->DispatchEvent(event, {});
        }).join();
    };
    int rewards = 0;
    ad->Show("revive", [&] { ++rewards; });
    dispatch({AdEvent::AdDisplayed, AdEvent::AdRewarded, AdEvent::AdHidden});
    player.Wait(0.1f);
    EXPECT_EQ(ad->Ended().Result(), AdCause::Success);
    EXPECT_EQ(rewards, 1);
    dispatch({AdEvent::AdLoaded});
    // The test lets go of the ad while the loaded event may still be waiting for the next frame,
    // which must not touch an ad that is gone.
    ad = nullptr;
    player.Wait(0.1f);
}

// Holds the ad in the coroutine's own parameter and releases it the moment Ended completes.
static engine::Task ShowOnce(std::shared_ptr<Ads> ad)
{
    co_await ad->Show("shop");
    co_await ad->Ended();
    ad = nullptr;
}

TEST_F(AdsTest, AppMayDropAnAdAsSoonAsItHasEnded)
{
    auto ad = std::make_shared<SilentAd>(AdType::Interstitial);
    SilentAd* const known = ad.get(); // to the ads SDK
    // Moves the pointer, so the test keeps no share of its own and the coroutine decides how long
    // the ad lives.
    ShowOnce(std::move(ad));
    known->DispatchEvent(AdEvent::AdDisplayed, {});
    player.Wait(1);
    known->DispatchEvent(AdEvent::AdHidden, {}); // the sanitizer would find a use of the dropped ad
}

TEST_F(AdsTest, AdThatFailsToShowCanBeDisposed)
{
    auto ad = std::make_shared<SilentAd>(AdType::Interstitial);
    ad->Show("shop");
    // Starts while the answer to Show is still open, so the disposal has to wait for it and must
    // not hang when that answer is a failure.
    const auto disposal = ad->Dispose();
    ad->shown(AdCause::RequestFailed);
    player.Wait(0.1f);
    EXPECT_EQ(ad->Ended().Result(), AdCause::RequestFailed);
    EXPECT_TRUE(disposal.Result());
}

TEST_F(AdsTest, AdIsDisposedAfterItsReward)
{
    auto ad = std::make_shared<SilentAd>(AdType::Rewarded);
    ad->Show("shop");
    ad->DispatchEvent(AdEvent::AdDisplayed, {});
    ad->DispatchEvent(AdEvent::AdHidden, {});
    // The ad is hidden but its reward hasn't come, so the disposal stays open.
    const auto disposal = ad->Dispose();
    player.Wait(0.5f);
    EXPECT_FALSE(disposal.Result()) << "the reward may come after the end";
    // Shown again during its disposal, without a displayed event this time. The disposal now has
    // to wait for the end and the reward of this second showing.
    ad->Show("revive");
    player.Wait(0.5f);
    EXPECT_FALSE(disposal.Result()) << "it is on the screen again";
    ad->DispatchEvent(AdEvent::AdHidden, {});
    ad->DispatchEvent(AdEvent::AdRewarded, {});
    // True without another frame: the reward was the last thing that was awaited.
    EXPECT_TRUE(disposal.Result());
}

static engine::Task GetAndDispose()
{
    std::shared_ptr<Ads> ad = co_await AdsManager::Instance().GetAds(AdType::Interstitial);
    // Gives the ad back as soon as it arrives, while the test's next Preload is asking for the
    // same one.
    ad->Dispose();
}

TEST_F(AdsTest, AdMayBeDisposedWhileOthersWaitForIt)
{
    Start();
    player.Wait(2);
    GetAndDispose();
    AdsManager::Instance().Preload(AdType::Interstitial); // receives the same ad
    player.Wait(3);
    // Whatever became of the first Preload, this one has to lead to a loaded ad.
    AdsManager::Instance().Preload(AdType::Interstitial);
    player.Wait(3);
    EXPECT_TRUE(AdsManager::Instance().IsLoaded(AdType::Interstitial));
}

TEST_F(AdsTest, RepeatedRewardIsNotForTheNextAd)
{
    auto ad = std::make_shared<SilentAd>(AdType::Rewarded);
    int rewards = 0;
    for (int id : {1, 2})
    {
        ad->Show("shop", [&] { ++rewards; });
        ad->DispatchEvent(AdEvent::AdDisplayed, {{"ad_trace_id", id}});
        // The id is 1 in both rounds. In the second the displayed event has announced ad 2, so
        // this is a repeat: it gives no reward, and ad 2 ends as RewardedFailed.
        ad->DispatchEvent(AdEvent::AdRewarded, {{"ad_trace_id", 1}});
        ad->DispatchEvent(AdEvent::AdHidden, {{"ad_trace_id", id}});
        // Leaves time for a reward after the end, so that the result is settled before the next
        // round.
        player.Wait(2);
    }
    EXPECT_EQ(rewards, 1);
    EXPECT_EQ(ad->Ended().Result(), AdCause::RewardedFailed);
}

TEST_F(AdsTest, RewardCountsIfItsIdIsUsedAgainAndNoDisplayedEventComes)
{
    auto ad = std::make_shared<SilentAd>(AdType::Rewarded);
    int rewards = 0;
    // Both rounds use id 1, as on a phone that doesn't count its ads. The second has no displayed
    // event to prove a new ad, yet its reward must not be taken for a repeat of the first.
    for (const bool isDisplayedLost : {false, true})
    {
        ad->Show("shop", [&] { ++rewards; });
        if (!isDisplayedLost)
            ad->DispatchEvent(AdEvent::AdDisplayed, {{"ad_trace_id", 1}});
        ad->DispatchEvent(AdEvent::AdRewarded, {{"ad_trace_id", 1}});
        ad->DispatchEvent(AdEvent::AdHidden, {{"ad_trace_id", 1}});
    }
    EXPECT_EQ(rewards, 2);
}

TEST_F(AdsTest, LoadsAgainWithoutAResponse)
{
    auto ad = std::make_shared<SilentAd>(AdType::Rewarded);
    // Start isn't called here, so the network has to be made known separately before the keeper
    // loads.
    SetNetworks({NetworkConnection::Wifi});
    player.Wait(1);
    AdsKeeper keeper(ad);
    keeper.Preload();
    player.Wait(59);
    // An unanswered load is given up somewhere between 59 and 89 s after it began, and then
    // requested again.
    EXPECT_EQ(ad->loads.size(), 1);
    player.Wait(30);
    EXPECT_EQ(ad->loads.size(), 2);
    // Belongs to the load already given up, so it must neither end the second load nor start a
    // third.
    ad->loads[0](AdCause::LoadFailed); // too late
    player.Wait(10);
    EXPECT_EQ(ad->loads.size(), 2);
    // Ends the second load although its future is still open; the retry follows within 5 s.
    ad->DispatchEvent(AdEvent::AdLoadFailed, {});
    player.Wait(5);
    EXPECT_EQ(ad->loads.size(), 3) << "events count without a response, too";
}

TEST_F(AdsTest, FirstInterstitialRequestOnlyStartsLoading)
{
    Start();
    player.Wait(20);
    // Unlike rewarded ads, interstitials aren't loaded until somebody asks for one.
    EXPECT_EQ(LatestAd("Interstitial").state, "");
    auto first = Controller().CheckAndShowInterstitialAd("level_start");
    // The failed request has started a load, and these 2 s let it finish for the second request.
    player.Wait(2);
    EXPECT_EQ(CauseOf(first), "RequestFailed");
    auto second = Controller().CheckAndShowInterstitialAd("level_start");
    player.Wait(6);
    EXPECT_EQ(CauseOf(second), "Success");
    // The condition passed by the game is asked before showing; false ends the request at once as
    // ImpCap.
    auto refused = Controller().CheckAndShowInterstitialAd("level_start", [] { return false; });
    EXPECT_EQ(CauseOf(refused), "ImpCap");
    auto native = Controller().CheckAndShowNativeInterstitialAd("level_start");
    EXPECT_EQ(CauseOf(native), "FakeAds") << "the app has none";
}

TEST_F(AdsTest, FullScreenAdsKeepTheMinimumInterval)
{
    Start();
    player.Wait(1);
    AdsManager::Instance().Preload(AdType::Interstitial);
    player.Wait(2);
    auto show = [&] {
        auto result = Controller().ShowInterstitialAd("diagnostic"); // allowed by all other rules
        // The film takes 5 s, so the next call comes 2 s after its end. The refused call shows
        // nothing but waits as long, which makes it 9 s for the third.
        player.Wait(7);
        return CauseOf(result);
    };
    EXPECT_EQ(show(), "Success");
    EXPECT_EQ(show(), "TooFrequent") << "2 s later";
    EXPECT_EQ(show(), "Success") << "9 s later";
}

TEST_F(AdsTest, LoadingDialogWaitsForTheAd)
{
    ads->simulateOutcome = [](const TestAds::Ad&) { return TestAds::SimulatedOutcome{20}; };
    Start();
    player.Wait(2);
    // A dialog receives the running load and returns the future that the controller waits for.
    // This one passes the load on unchanged.
    auto patient = [](Future<AdCause> loaded) { return loaded; };
    auto impatient = [](Future<AdCause>) -> Future<AdCause> {
        Future<AdCause> canceled;
        // Completed before it is returned, as if the player had closed the dialog immediately.
        canceled(AdCause::Canceled);
        return canceled;
    };
    auto given = Controller().CheckAndShowRewarded("revive", {}, impatient);
    auto waited = Controller().CheckAndShowRewarded("revive", {}, patient);
    player.Wait(1);
    EXPECT_EQ(CauseOf(given), "Canceled");
    // Now about 21 s after the start, just past the 20 s that the load takes.
    player.Wait(18);
    EXPECT_EQ(LatestAd("Rewarded").state, "showing");
    player.Wait(6);
    EXPECT_EQ(CauseOf(waited), "Success");
}

TEST_F(AdsTest, LoadingDialogMayBeDestroyed)
{
    struct Dialog : engine::Component
    {
        Future<AdCause> Wait(Future<AdCause> loaded)
        {
            // If the dialog is destroyed during this wait, the coroutine can't go on, and the
            // request has to end as Canceled.
            const AdCause cause = co_await loaded;
            // Destroys the component in which this coroutine runs. The cause is a local variable,
            // so it can still be returned, and the caller must receive it.
            node.Destroy();
            co_return cause;
        }
    };
    ads->simulateOutcome = [](const TestAds::Ad&) { return TestAds::SimulatedOutcome{5}; };
    Start();
    player.Wait(2);
    engine::Ref<Dialog> dialog;
    auto show = [&](auto loaded) {
        dialog = engine::Scene::Root().Add("dialog")->Add<Dialog>();
        return dialog->Wait(loaded);
    };
    auto canceled = Controller().CheckAndShowRewarded("revive", {}, show);
    // The load takes 5 s and is still running at this point.
    dialog->node.Destroy(); // as when its page closes
    player.Wait(1);
    EXPECT_EQ(CauseOf(canceled), "Canceled");
    auto watched = Controller().CheckAndShowRewarded("revive", {}, show);
    player.Wait(10);
    EXPECT_FALSE(dialog);
    EXPECT_EQ(CauseOf(watched), "Success");
}

// The app gives them back while they are on screen.
TEST_F(AdsTest, DisposedAdsEndAndComeBack)
{
    Start();
    Controller().BannerProcessResumed();
    player.Wait(3);
    int rewards = 0;
    auto watched = Controller().CheckAndShowRewarded("revive", [&] { ++rewards; });
    player.Wait(1);
    for (AdType type : {AdType::Banner, AdType::Rewarded})
    {
        auto ad = AdsManager::Instance().GetAds(type);
        // The request for the ad may need a frame before its result can be read.
        player.Wait(0.1f);
        ad.Result().value()->Dispose();
    }
    player.Wait(8);
    // Giving back the ad doesn't cut the film short or cost the player the reward, while the
    // banner is taken off the screen.
    EXPECT_EQ(CauseOf(watched), "Success");
    EXPECT_EQ(rewards, 1);
    EXPECT_EQ(screen->banner, "hidden");
    Controller().BannerProcessPaused();
    player.Wait(20);
    // Opening the page again must bring a banner although the former one was disposed.
    Controller().BannerProcessResumed();
    player.Wait(2);
    EXPECT_EQ(screen->banner, "shown");
}

TEST_F(AdsTest, AppMayHoldBackTheBanner)
{
    AdsController& controller = Controller();
    // Set before Start, so that even the first banner is held back although its page is already
    // open.
    controller.loadBannerWhenReady.Set(false);
    controller.BannerProcessResumed();
    Start();
    player.Wait(3);
    EXPECT_EQ(LatestAd("Banner").state, "") << "none was requested";
    controller.loadBannerWhenReady.Set(true);
    player.Wait(3);
    EXPECT_EQ(screen->banner, "shown");
    controller.loadBannerWhenReady.Set(false); // the user has paid
    player.Wait(1);
    EXPECT_EQ(screen->banner, "hidden");
    // The ad exists already, so the result is there without waiting. Its disposal means that the
    // flag alone can't bring it back and another has to be loaded.
    AdsManager::Instance().GetAds(AdType::Banner).Result().value()->Dispose();
    player.Wait(1);
    controller.loadBannerWhenReady.Set(true);
    player.Wait(3);
    EXPECT_EQ(screen->banner, "shown") << "a new one";
}

struct BannerPage : LifecycleController, INavigable
{
    sdk::RoutePath RoutePath() const override { return sdk::RoutePath(node.name); }
    engine::Ref<LifecycleController> Controller() override { return engine::Ref<LifecycleController>(this); }
    // Passes itself as the owner, so the controller can tell which of several pages wants the
    // banner.
    void OnResumed() override { AdsPlayer::Controller().BannerProcessResumed(this); }
    void OnPaused() override { AdsPlayer::Controller().BannerProcessPaused(this); }
    // A page may close without being paused first, so it withdraws its claim here as well.
    void OnDispose() override { AdsPlayer::Controller().BannerProcessPaused(this); }
};

TEST_F(AdsTest, SeveralPagesCanHaveTheBanner)
{
    LifecycleManager::Instance().Init();
    Start();
    for (const char* name : {"home", "shop"})
    {
        // The page before is paused while the new one resumes; the banner has to stay with the new
        // one.
        Navigator::Instance().NavigateTo(engine::Scene::Root().Add(name)->Add<BannerPage>());
        player.Wait(3);
        EXPECT_EQ(screen->banner, "shown") << name;
    }
    Navigator::Instance().NavigateTo(engine::Scene::Root().Add("offer")->Add<BannerPage>());
    // The visit to "offer" is so short that the events of the two pages overlap, and the late ones
    // must not hide the banner of "shop".
    Navigator::Instance().Back(); // before "shop" is paused
    player.Wait(1);
    EXPECT_EQ(screen->banner, "shown");
    for (const char* banner : {"shown", "hidden"}) // on "home", and after it has closed
    {
        Navigator::Instance().Back();
        player.Wait(1);
        EXPECT_EQ(screen->banner, banner);
    }
}

TEST_F(AdsTest, BannerFollowsItsPage)
{
    Start();
    Controller().BannerProcessResumed();
    player.Wait(2);
    EXPECT_EQ(screen->banner, "shown");
    Controller().BannerProcessPaused();
    player.Wait(0.2f);
    EXPECT_EQ(screen->banner, "hidden");
    Controller().BannerProcessResumed();
    Controller().BannerProcessPaused();
    // Three changes without a frame between them: the last one decides, and the hiding in the
    // middle must not win.
    Controller().BannerProcessResumed();
    player.Wait(0.2f);
    EXPECT_EQ(screen->banner, "shown");
    EXPECT_TRUE(Controller().ObservableBannerShow().Get());
}

TEST_F(AdsTest, RetriesInitializationEvery15Seconds)
{
    failingInits = 1000;
    Start();
    auto impatient = Controller().CheckAndShowInterstitialAd("next_stage");
    player.Wait(44);
    // Three tries lower the counter from 1000 to 997.
    EXPECT_EQ(failingInits, 997) << "now, after 15 and after 30 s";
    EXPECT_EQ(CauseOf(impatient), "still open");
    player.Wait(300);
    // A request outlasts several failed starts but not the whole 344 s.
    EXPECT_EQ(CauseOf(impatient), "SdkNotReady");
    // The next try takes the counter to -1 and reaches the test ads; 16 s cover the pause of 15 s
    // before it.
    failingInits = 0;
    auto waiting = Controller().CheckAndShowRewarded("revive", {}, {}, {}, 3600);
    player.Wait(16);
    EXPECT_TRUE(AdsManager::Instance().IsInitialized());
    EXPECT_NE(CauseOf(waiting), "still open");
}

TEST_F(AdsTest, OnlyADeviceWithoutAdsIsNotAskedAgain)
{
    for (auto [error, isAvailable] :
         {std::pair("not_installed", true), {"unhandled", true}, {"not_implemented", false}})
    {
        initError = error;
        // Only the first try fails and a second would succeed, so staying uninitialized after 16 s
        // proves that no second try was made.
        failingInits = 1;
        Start();
        player.Wait(16);
        EXPECT_EQ(AdsManager::Instance().IsInitialized(), isAvailable) << error;
        player.Errors();
    }
}

// The phone's library, which can't be loaded at first.
struct LateBridge : INativeBridge
{
    std::shared_ptr<INativeBridge> phone;
    bool isLoaded = false;

    void PostFrame(KivoBytes frame) override { phone->PostFrame(std::move(frame)); }
    void SetSink(std::function<void(const KivoBytes&)> sink) override
    {
        // Checked on each call, so the start fails until the test sets isLoaded and works from the
        // next try on, without a new bridge.
        if (!isLoaded)
            throw std::runtime_error("no library yet");
        phone->SetSink(std::move(sink));
    }
    void Reset() override { phone->Reset(); }
};

TEST_F(AdsTest, StartsOnceTheNativeLibraryIsLoaded)
{
    auto bridge = std::make_shared<LateBridge>();
    bridge->phone = host;
    // Replaces the host registered by the fixture, and so has to come before Start.
    PlatformServices::Register<INativeBridge>(bridge);
    Start();
    player.Wait(20);
    EXPECT_FALSE(AdsManager::Instance().IsInitialized());
    bridge->isLoaded = true;
    // With a try every 15 s the next one comes at 30 s, and this wait reaches 32 s.
    player.Wait(12);
    EXPECT_TRUE(AdsManager::Instance().IsInitialized());
    player.Errors();
}

TEST_F(AdsTest, RequestsWaitForTheStartOfTheSdk)
{
    // Asked before Start. The dialog simply hands back the load, so the request waits for the SDK
    // and then for the ad as well.
    auto early = Controller().CheckAndShowRewarded("revive", {}, [](auto loaded) { return loaded; });
    player.Wait(2);
    EXPECT_EQ(CauseOf(early), "still open");
    Start();
    player.Wait(8);
    EXPECT_EQ(CauseOf(early), "Success");
}

TEST_F(AdsTest, RulesOfAnInterstitialAreAskedOnceTheyAreKnown)
{
    KivoSdk::SetAppEnv({{.RemoteConfigDefaults = {{"iads_config", {R"({"free_s":0,"scene":"menu"})"}}}}});
    // Both are asked before the start, when the rules can't be read yet. Afterwards "menu" passes
    // them and fails only for want of a loaded ad, while "shop" is refused by them.
    auto early = Controller().ShowInterstitialAd("menu");
    auto other = Controller().ShowInterstitialAd("shop");
    player.Wait(1);
    Start();
    player.Wait(1);
    EXPECT_EQ(CauseOf(early), "RequestFailed") << "it isn't loaded yet";
    EXPECT_EQ(CauseOf(other), "DisabledScene");
}

// An app that decides about its ads itself.
struct AdsSpec : IKivoSdkProtocol, IAdsSpecDelegate
{
    // Open until the test calls it with true or false; the SDK doesn't initialize before that.
    Future<bool> mayStart;
    std::optional<AdCause> answer;

    IAdsSpecDelegate* AdsSpecDelegate() override { return this; }
    std::shared_ptr<KivoAdsSdk> BuildAdsSdk() override { return std::make_shared<KivoStrataAds>(); }
    std::function<Future<bool>()> DeferredInitPredictor() override
    {
        return [this] { return mayStart; };
    }
    std::optional<AdCause> CanShowInterstitial(const std::string& scene) override
    {
        // An empty answer leaves the decision to the SDK's own rules, as for each scene other than
        // "diagnostic".
        return scene == "diagnostic" ? answer : std::nullopt;
    }
};

TEST_F(AdsTest, AppMayHoldBackTheStart)
{
    for (const bool isAllowed : {true, false})
    {
        // A new app for each round, because mayStart has already been answered in the one before.
        // The restart comes before SetAppEnv and Start, so the round begins with an uninitialized
        // SDK.
        auto app = std::make_shared<AdsSpec>();
        Restart();
        KivoSdk::SetAppEnv({.Protocol = app});
        Start();
        player.Wait(5);
        EXPECT_FALSE(AdsManager::Instance().IsInitialized());
        auto waiting = Controller().CheckAndShowRewarded("revive");
        app->mayStart(isAllowed);
        player.Wait(1);
        EXPECT_EQ(AdsManager::Instance().IsInitialized(), isAllowed);
        // Checks both directions at once: the request fails with SdkNotReady exactly when the
        // start is refused.
        EXPECT_EQ(CauseOf(waiting) == "SdkNotReady", !isAllowed);
    }
}

TEST_F(AdsTest, AppMayForbidAnInterstitial)
{
    auto app = std::make_shared<AdsSpec>();
    // Answered in advance, so the start isn't held back in this test.
    app->mayStart(true);
    KivoSdk::SetAppEnv({.Protocol = app});
    Start();
    player.Wait(1);
    AdsManager::Instance().Preload(AdType::Interstitial);
    player.Wait(2);
    app->answer = AdCause::AdsDisabled;
    EXPECT_EQ(CauseOf(Controller().ShowInterstitialAd("diagnostic")), "AdsDisabled");
    for (const std::optional<AdCause> answer :
         {std::optional<AdCause>(), {AdCause::Success}}) // before its interval is over
    {
        // The empty answer shows the first ad by the normal rules. The second request comes 2 s
        // after its end, normally too early, and succeeds because the app's Success overrules the
        // interval.
        app->answer = answer;
        auto shown = Controller().ShowInterstitialAd("diagnostic");
        player.Wait(7);
        EXPECT_EQ(CauseOf(shown), "Success");
    }
}

// Finds out after a second that the platform has no ads.
struct MissingAdsSdk : KivoAdsSdk
{
    Future<bool> InitSdk(KivoUser) override
    {
        co_await engine::RealSeconds(1);
        throw AdsNotInstalledException("no ads");
    }
    Future<std::shared_ptr<Ads>> GetAds(AdType, std::string) override { co_return nullptr; }
    Future<KivoValue> Invoke(std::string, KivoValue) override
    {
        co_await engine::RealSeconds(2);
        // Would be a success, so an error in the test can only come from the failed start.
        co_return "done";
    }
};

TEST_F(AdsTest, CommandFailsIfTheStartFailsMeanwhile)
{
    Start(std::make_shared<MissingAdsSdk>());
    player.Wait(0.5f);
    // Sent at 0.5 s, while InitSdk is still running; that throws at 1 s. The 3 s that follow would
    // be enough for Invoke to finish if it were called.
    AdsManager::Instance().Invoke("openDebugger", {});
    player.Wait(3);
    const std::vector<std::string> errors = player.Errors();
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_TRUE(errors[0].ends_with("openDebugger")) << errors[0];
}

TEST_F(AdsTest, RequestsFailAtOnceWithoutAnAdsSdk)
{
    // Cleared before Start, which then finds no ads SDK to use.
    LaunchArgsService::Bundle() = {};
    Start();
    Controller().BannerProcessResumed();
    auto none = Controller().CheckAndShowInterstitialAd("next_stage");
    player.Wait(1);
    // Fails within a second, whereas a request to an SDK that keeps failing to start stays open
    // for longer than 44 s.
    EXPECT_EQ(CauseOf(none), "SdkNotReady");
    EXPECT_EQ(ads->All().size(), 0);
}

} // namespace
} // namespace sdk
