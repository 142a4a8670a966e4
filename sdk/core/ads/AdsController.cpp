/*
 * Presents full-screen ads on request, and a banner that follows the pages. Each full-screen
 * method hands a Request to CheckAndShow, which makes the checks, may wait behind a loading
 * dialog, shows the ad and returns once it has closed; Request::End reports the outcome. The
 * isPresenting flag of AdsManager keeps a second request from showing an ad meanwhile. The banner
 * needs no call: given a scene, the constructor starts BannerLoop, which gets a banner from
 * LoadBanner and leaves it to ShowOnPages until it is disposed.
 */
#include "sdk/core/ads/AdsController.h"

#include "engine/tasks/Clock.h"
#include "engine/tasks/Finally.h"
#include "sdk/core/ads/AdReports.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/log/Log.h"
#include <algorithm>

namespace sdk
{

using engine::Future;
using engine::RealSeconds;
using engine::Task;

static constexpr auto Tag = "Ads";

AdsController::AdsController(std::string bannerScene, bool loadsBanner)
    : loadBannerWhenReady(loadsBanner), _scene(bannerScene.empty() ? "Unknown" : bannerScene)
{
    // Tests the argument, as _scene is never empty here. Without a banner scene no banner is
    // loaded, but full-screen ads still work.
    if (!bannerScene.empty())
        BannerLoop(bannerScene);
}

// ---------------------------------------------------------------- full-screen ads

namespace
{
// Passed by value, so that it stays valid while the coroutines are suspended. Copies keep
// startedAt and sequence, so all reports of a request agree. Some callers fill the fields by
// position, so their order matters.
struct Request
{
    std::string defaultScene;
    AdType type;
    std::string scene;
    AdsChecker checker;
    float waitSeconds = 60; // for the ads SDK to initialize
    std::function<void()> reward = {};
    AdsController::LoadingDialog loadingDialog = {};
    std::function<AdCause()> rules = {}; // asked once the ads SDK has started
    double startedAt = engine::Clock::Real();
    long long sequence = AdReports::NextOpportunityNumber();

    std::string OpportunityScene() const { return scene.empty() ? defaultScene : scene; }

    // Logs the ad opportunity with its result. Called once per request.
    AdsResult End(AdCause cause, bool wasReady = false) const
    {
        if (cause == AdCause::Conflict)
            Log::E("AdsController Ads conflict!", Tag);
        if (!IsSuccess(cause))
            Log::I(engine::Format(type == AdType::Rewarded ? "showRewardedAd error! {0}"
                                  : type == AdType::Native ? "showNativeInterstitial ads not success! {0}"
                                                           : "showInterstitial ads not success! {0}",
                                  cause),
                   Tag);
        AdReports::LogOpportunity(type, OpportunityScene(), cause, AdReports::MillisecondsSince(startedAt),
                                  sequence, wasReady || AdsManager::Instance().IsLoaded(type));
        return {type, cause};
    }
};
} // namespace

// Success means that the ad was loaded already, DelayedSuccess that it became so during the wait.
// CheckAndShow passes this difference on to the report.
static Future<AdCause> WaitUntilLoaded(Request request)
{
    const long long requestedAt = engine::Clock::UnixMs();
    if (!co_await AdsManager::Instance().WaitAdsAvailable(request.waitSeconds))
        co_return AdCause::SdkNotReady;
    std::shared_ptr<Ads> ads = co_await AdsManager::Instance().GetAds(request.type);
    if (!ads)
        co_return AdCause::FakeAds;
    if (ads->IsLoaded())
        co_return AdCause::Success;
    AdReports::LogWaiting(ads->Type, request.OpportunityScene(), request.sequence, requestedAt);
    AdsManager::Instance().Preload(ads->Type);
    const double end = engine::Clock::Real() + 90;
    // Each state change wakes the loop, even a failed load, and the remaining time is worked out
    // again: after a failure at 30 seconds it waits for up to 60 more.
    while (!ads->IsLoaded() && engine::Clock::Real() < end)
        co_await engine::Any(ads->state, RealSeconds(float(end - engine::Clock::Real())));
    co_return ads->IsLoaded() ? AdCause::DelayedSuccess : AdCause::LoadTimeout;
}

// Without a dialog nothing is awaited, and Success only means "go on", not that an ad is loaded.
// The same holds if the dialog throws.
static Future<AdCause> LoadWithDialog(Request request)
{
    if (!request.loadingDialog)
        co_return AdCause::Success;
    Future<AdCause> loaded = WaitUntilLoaded(request);
    // Ends the wait on every way out. Otherwise it could go on for up to 90 seconds after the
    // dialog has gone.
    engine::Finally stop([loaded]() mutable { loaded.Stop(); });
    try
    {
        Future<AdCause> answer = request.loadingDialog(loaded);
        co_await answer.Over();
        if (answer.Done())
            co_return co_await answer;
        // The dialog was destroyed: with its page, or by itself as soon as the ad was loaded.
        co_return loaded.Result().value_or(AdCause::Canceled);
    }
    catch (const std::exception& error)
    {
        Log::W("showAdsLoading error!", Tag, &error);
    }
    co_return AdCause::Success;
}

static Future<AdsResult> CheckAndShow(Request request)
{
    // Callers can lengthen the wait but not go below a minute: 5 becomes 60, and 7200 becomes
    // 3600.
    request.waitSeconds = std::clamp(request.waitSeconds, 60.f, 3600.f);
    AdsManager& manager = AdsManager::Instance();
    if (!Allows(request.checker))
        co_return request.End(AdCause::ImpCap);
    if (manager.isPresenting)
        co_return request.End(AdCause::Conflict);
    const AdCause loadResult = co_await LoadWithDialog(request);
    if (loadResult == AdCause::Canceled)
        KivoAnalytics::Instance().LogEventEx("rads_load_cancel", request.scene);
    if (!IsSuccess(loadResult))
        co_return request.End(loadResult);
    if (!co_await manager.WaitAdsAvailable(request.waitSeconds))
        co_return request.End(AdCause::SdkNotReady);
    const AdCause answer = request.rules ? request.rules() : AdCause::Success;
    if (!IsSuccess(answer))
        co_return request.End(answer);
    Future<std::shared_ptr<Ads>> pendingAds = manager.GetAds(request.type);
    co_await engine::Any(pendingAds.Over(), RealSeconds(5)); // on a slow network its config may take minutes
    std::shared_ptr<Ads> ads = pendingAds.Result().value_or(nullptr);
    if (!ads)
        co_return request.End(AdCause::FakeAds);
    // Checked again, because another request may have begun to present during the waits above.
    // Nothing is awaited between here and the assignment, so two requests can't both get through.
    if (manager.isPresenting)
        co_return request.End(AdCause::Conflict);

    manager.isPresenting = true;
    engine::Finally resetIsPresenting([&] { manager.isPresenting = false; });
    const bool isReady = ads->IsLoaded();
    AdCause cause = co_await ads->Show(request.scene, request.reward);
    // A successful Show takes over the load result: after a wait in the dialog that is
    // DelayedSuccess, so the report says "delayed_success". The opportunity is logged now, before
    // the ad closes; the result of Ended no longer changes it.
    const AdsResult result = request.End(IsSuccess(cause) ? loadResult : cause, isReady);
    if (!result.IsSuccess())
        co_return result;
    cause = co_await ads->Ended();
    if (!IsSuccess(cause))
        Log::I(engine::Format("AdsCompleter error! {0}", cause), Tag);
    co_return {request.type, cause};
}

Future<AdsResult> AdsController::CheckAndShowInterstitialAd(std::string scene, AdsChecker checker,
                                                            float waitSeconds)
{
    return CheckAndShow({_scene, AdType::Interstitial, std::move(scene), std::move(checker), waitSeconds});
}

Future<AdsResult> AdsController::CheckAndShowNativeInterstitialAd(std::string scene, AdsChecker checker,
                                                                  float waitSeconds)
{
    return CheckAndShow({_scene, AdType::Native, std::move(scene), std::move(checker), waitSeconds});
}

Future<AdsResult> AdsController::ShowInterstitialAd(std::string scene, AdsChecker validator)
{
    // The validator goes to the rules and not into `checker`, so it isn't asked before the ads SDK
    // has started. CanShowInterstitial has a say only if the rules agree.
    auto rules = [=] {
        const AdsManager& manager = AdsManager::Instance();
        const AdCause cause = manager.RulesFor(AdType::Interstitial).Check(scene, validator);
        return IsSuccess(cause) ? manager.CanShowInterstitial(AdType::Interstitial, scene) : cause;
    };
    return CheckAndShow(
        {.defaultScene = _scene, .type = AdType::Interstitial, .scene = scene, .rules = rules});
}

Future<AdsResult> AdsController::CheckAndShowRewarded(std::string scene, std::function<void()> reward,
                                                      LoadingDialog loadingDialog, AdsChecker checker,
                                                      float waitSeconds)
{
    return CheckAndShow({_scene, AdType::Rewarded, std::move(scene), std::move(checker), waitSeconds,
                         std::move(reward), std::move(loadingDialog)});
}

// ---------------------------------------------------------------- banner

Future<std::shared_ptr<Ads>> AdsController::LoadBanner()
{
    AdsManager& manager = AdsManager::Instance();
    while (!manager.IsInitialized())
        co_await manager.ObservableInitialized();
    while (!loadBannerWhenReady.Get())
        co_await loadBannerWhenReady;
    std::shared_ptr<Ads> banner;
    while (!(banner = co_await manager.GetAds(AdType::Banner)))
        co_await _wantsBanner; // retries on the next page
    // The counts run on from one banner to the next, so "bads_hide" reports totals for this
    // controller.
    banner->loaded.Connect(this, [this](const KivoMap& data) {
        ++_bannerLoads;
        _bannerWaterfall = data["ad_waterfall"].ToText("unknown");
    });
    banner->loadFailed.Connect(this, [this] { ++_failedBannerLoads; });
    manager.Preload(AdType::Banner);
    co_return banner;
}

void AdsController::ShowOrHide(bool isShown)
{
    // A repeated value logs nothing, so BannerLoop can report a hide without knowing whether the
    // banner was shown.
    if (!_isBannerShown.SetIfDifferent(isShown))
        return;
    if (isShown)
        KivoAnalytics::Instance().LogEvent("bads_imp", {{"ad_waterfall", _bannerWaterfall}});
    else
        KivoAnalytics::Instance().LogEvent(
            "bads_hide", {{"loaded_times", _bannerLoads}, {"failed_times", _failedBannerLoads}});
}

// Runs forever. After Ads::Dispose, it loads a new banner when the page or loadBannerWhenReady changes.
Task AdsController::BannerLoop(std::string scene)
{
    for (;;)
    {
        std::shared_ptr<Ads> banner = co_await LoadBanner();
        Task pages = ShowOnPages(banner, scene);
        co_await banner->disposed;
        // Stopped first, so that it can't request or log another show of the disposed banner.
        pages.Stop();
        ShowOrHide(false);
        co_await engine::Any(_wantsBanner, loadBannerWhenReady);
    }
}

// Runs forever. Sends one request at a time, so that show and hide can't overtake each other.
Task AdsController::ShowOnPages(std::shared_ptr<Ads> banner, std::string scene)
{
    bool mayBeOnScreen = false; // a failed Show may still have put the banner on screen
    auto isWanted = [this] { return _wantsBanner.Get() && loadBannerWhenReady.Get(); };
    // Also true on a page that wants the banner, if Show failed but may have left it on screen:
    // mayBeOnScreen is then set while _isBannerShown is not.
    auto mustHide = [&] { return mayBeOnScreen && !(isWanted() && _isBannerShown.Get()); };
    for (;;)
    {
        // before the requests, to miss no change
        Task changed = engine::Any(_wantsBanner, loadBannerWhenReady, banner->state);
        if (isWanted() && !_isBannerShown.Get() && banner->IsLoaded())
        {
            // If the page changes during this call, `changed` has already completed when it is
            // awaited below, so the next round hides the banner without delay.
            const AdCause cause = co_await banner->Show(scene);
            mayBeOnScreen = cause != AdCause::RequestFailed;
            ShowOrHide(IsSuccess(cause));
        }
        else if (mustHide() && co_await banner->Hide())
        {
            mayBeOnScreen = false;
            ShowOrHide(false);
        }
        // Still true if Hide returned false or Show failed. No change may follow then, hence the
        // time limit.
        if (mustHide())
            co_await engine::Any(changed, RealSeconds(5)); // then tries again
        else
            co_await changed;
    }
}

} // namespace sdk
