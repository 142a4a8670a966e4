/*
 * Decides whether an ad may appear, shows it through the ads controller and records when that
 * happened. Rewarded and interstitial ads pass the same availability test and write saved
 * timestamps that IsTimeForInterstitial compares, so watching a rewarded ad also postpones the
 * next interstitial. The banner follows its own path: ShowBannerAd resumes or pauses it, and the
 * controller's visibility signal leads to UpdateBannerInset, which reserves the space on the
 * screen.
 */
#include "game/flow/DEZIroReduvav.h"

#include "engine/host/Device.h"
#include "engine/tasks/Finally.h"
#include "engine/values/Format.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "framework/utility/Time.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/PrefsDefines.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/common/LoadingView.h"
#include "game/screens/common/NoticePopView.h"
#include "sdk/core/device/NetworkUtils.h"

namespace game
{

using sdk::AdCause;

// Creating the ad also fetches its configuration. Without this, the first game would wait for it.
static void CreateInterstitial(bool isInitialized)
{
    if (isInitialized)
        sdk::AdsManager::Instance().GetAds(sdk::AdType::Interstitial);
}

DEZIroReduvav::DEZIroReduvav()
{
    LogKit::I("DEZIroReduvav Init...");
    _ads.ObservableBannerShow().Connect(this, &DEZIroReduvav::UpdateBannerInset);
    ThisDevice().resized.Connect(this, &DEZIroReduvav::UpdateBannerInset);
    // Network and initialization are two of the three inputs of CanShowRewardAd. The third, the
    // debug switch, raises the same signal in SetOpenAdsFunction.
    auto notify = [this] { availabilityChanged(); };
    sdk::NetworkUtils::Instance().ObservableConnectivityTrack().Connect(this, notify);
    sdk::AdsManager::Instance().ObservableInitialized().Connect(this, notify);
    sdk::AdsManager::Instance().ObservableInitialized().Connect(this, CreateInterstitial);
}

bool DEZIroReduvav::IsOpenAdsFunction() const
{
    return App::LocalStorage->GetData(PrefsDefines::DebugShowAds, true);
}

void DEZIroReduvav::SetOpenAdsFunction(bool isOpen)
{
    App::LocalStorage->SetData(PrefsDefines::DebugShowAds, isOpen);
    App::LocalStorage->Save();
    // Switching ads off hides the banner at once. Switching them on doesn't bring it back here;
    // that takes another ShowBannerAd(true).
    if (!isOpen)
        _ads.BannerProcessPaused();
    availabilityChanged();
}

static void SaveTimestamp(const char* key)
{
    App::LocalStorage->SetTimestamp(key);
    App::LocalStorage->Save();
}

// ---------------------------------------------------------------- rewarded ads

bool DEZIroReduvav::CanShowRewardAd() const
{
    return sdk::AdsManager::Instance().IsInitialized() && IsOpenAdsFunction() &&
           sdk::NetworkUtils::Instance().IsNetworkConnected();
}

// Waits at most 10 seconds for the ad to load. LoadingView is open meanwhile.
static Future<AdCause> WaitForAdLoad(Future<AdCause> loaded)
{
    // The result is the index of the future that finished first, so 1 means that the timer won. A
    // load that ends without a result is also reported as LoadTimeout.
    const bool isLate = co_await Any(loaded.Over(), RealSeconds(10)) == 1;
    co_return isLate ? AdCause::LoadTimeout : loaded.Result().value_or(AdCause::LoadTimeout);
}

Future<bool> DEZIroReduvav::ShowRewardedAd(std::string scene, std::function<void()> grantReward)
{
    if (!CanShowRewardAd())
        co_return false;
    LogKit::I("[DEZIroReduvav] ShowRewardedAd");
    // Can run after this coroutine has completed, so it holds its own copies of the callback and
    // of the player who started the ad.
    auto reward = [grantReward, player = App::LocalStorage->PlayerID()] {
        if (player != App::LocalStorage->PlayerID())
            return; // another player has signed in meanwhile
        // Saved before the reward is granted, so the interstitial gap counts from here even if the
        // player quits while the ad is still open.
        SaveTimestamp(PrefsDefines::RewardedAdLastShowTimestamp);
        LogKit::Guard(grantReward);
    };
    co_await App::UI->OpenAsync<LoadingView>();
    const sdk::AdsResult result = co_await _ads.CheckAndShowRewarded(scene, reward, WaitForAdLoad);
    App::UI->Close<LoadingView>();
    // On failure the player gets a notice, except for RewardedFailed, which ends silently.
    if (result.IsSuccess())
        SaveTimestamp(PrefsDefines::RewardedAdLastShowTimestamp); // the ad can stay open after the reward
    else if (result.Cause != AdCause::RewardedFailed)
        App::UI->OpenAsync<NoticePopView>({.text = LocalizationUtil::Translate("k_ad_not_ready")});
    co_return result.IsSuccess();
}

// ---------------------------------------------------------------- interstitial ads

bool DEZIroReduvav::IsTimeForInterstitial() const
{
    // Without a remote config there are no interstitials. With a validation of 5, a play count of
    // 4 is refused and 5 goes on to the time check.
    const std::optional<RemoteIadsConfig>& config = RemoteConfigManager::Instance().iads;
    if (!config || StatisticsManager::BPlay() < config->validation)
        return false;
    const long long last =
        std::max(App::LocalStorage->GetTimestamp(PrefsDefines::InterstitialAdLastShowTimestamp),
                 App::LocalStorage->GetTimestamp(PrefsDefines::RewardedAdLastShowTimestamp));
    const long long now = Utility::Time::GetTimestamp();
    // Logs the seconds past the required gap, so the number is negative while the player still has
    // to wait.
    LogKit::I("[DEZIroReduvav] ShowInterstitialAd LastTimeSecondGapSec" +
              ToText(now - last - config->imp_gap_s));
    // A timestamp below 1 means that no ad was recorded yet, and a gap below 1 turns the waiting
    // off. With a gap of 60 and the last ad at 1000, 1059 is too early and 1060 is allowed.
    return last < 1 || config->imp_gap_s < 1 || now - last >= config->imp_gap_s;
}

// Never throws: a failed ad must not keep a game from starting.
Task DEZIroReduvav::ShowInterstitialAd(std::string scene)
{
    try
    {
        // Has to be awaited inside the try block, or the exception would not arrive here.
        co_await ShowInterstitial(scene);
    }
    catch (const std::exception& error)
    {
        LogKit::E(Format("Game start interstitial failed unexpectedly: {0}", error.what()));
    }
}

// LoadingView blocks input until the ad has closed.
Task DEZIroReduvav::ShowInterstitial(std::string scene)
{
    if (!CanShowRewardAd())
        co_return;
    LogKit::I("[DEZIroReduvav] ShowInterstitialAd");
    if (!IsTimeForInterstitial())
    {
        _ads.CheckAndShowInterstitialAd(scene, [] { return false; }); // only reports the missed opportunity
        co_return;
    }
    co_await App::UI->OpenAsync<LoadingView>();
    // Runs on each way out, also when the ad throws, so LoadingView can't stay open and block
    // input.
    Finally close([] { App::UI->Close<LoadingView>(); });
    // A failed ad changes neither the count nor the timestamp, so it doesn't start a new gap.
    if (!(co_await _ads.CheckAndShowInterstitialAd(scene)).IsSuccess())
        co_return;
    const int times = App::LocalStorage->GetCount(PrefsDefines::InterstitialAdShowTimes);
    // Written to disk by the Save in SaveTimestamp, so it must come before that call.
    App::LocalStorage->SetData(PrefsDefines::InterstitialAdShowTimes, times + 1);
    SaveTimestamp(PrefsDefines::InterstitialAdLastShowTimestamp);
}

// ---------------------------------------------------------------- banner ad

void DEZIroReduvav::ShowBannerAd(bool show)
{
    const int played = StatisticsManager::BPlay();
    const std::optional<RemoteBadsConfig>& config = RemoteConfigManager::Instance().bads;
    std::string obstacle;
    if (!IsOpenAdsFunction())
        obstacle = "the debug switch";
    else if (!config || played < config->win_count)
        obstacle = "remote config or play count. count:" + ToText(played);
    // An empty obstacle means that nothing stands in the way. A request to hide is carried out
    // whatever the obstacle.
    const bool isShown = show && obstacle.empty();
    const std::string result = show && !isShown ? "cannot show due to " + obstacle : ToText(show);
    // Logs only when the text differs from the previous one. A blocked request contains the play
    // count, so it is logged again when that count changes.
    if (std::exchange(_bannerResult, result) != result)
        LogKit::I("[DEZIroReduvav] ShowBannerAd " + result);
    if (isShown)
        _ads.BannerProcessResumed();
    else
        _ads.BannerProcessPaused();
}

void DEZIroReduvav::UpdateBannerInset()
{
    const Device& device = ThisDevice();
    // Converts density-independent units to pixels: a height of 50 at 320 dpi gives 100, and a
    // bottom safe area of 34 makes it 134. At 0.5 units per pixel the screens then give up 67
    // units.
    const float pixels = sdk::BannerHeight * device.dpi / 160 + device.safeArea.bottom;
    const bool isShown = _ads.ObservableBannerShow().Get();
    App::UI->ReserveBottom(isShown ? pixels * device.UnitsPerPixel() : 0);
}

} // namespace game
