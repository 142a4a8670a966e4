/*
 * Runs rewarded and interstitial ads through one helper that turns exceptions into false. Both
 * kinds need CanShowRewardAd, and interstitials also need enough cleared stages and a minimum gap.
 * The two share the stored timestamps: an earned reward or a shown interstitial sets its own, and
 * IsTimeForInterstitial measures from the later one.
 */
#include "game/services/DEZIroReduvav.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/utility/Time.h"
#include "game/flow/player/PrefsDefines.h"
#include "game/flow/player/RemoteConfigManager.h"
#include "game/services/StatisticsManager.h"

namespace game
{

DEZIroReduvav::DEZIroReduvav()
{
    LogKit::I("DEZIroReduvav Init...");
}

// Save also writes whatever was set just before, such as the interstitial count.
static void KeepTime(const char* key)
{
    App::LocalStorage->SetTimestamp(key);
    App::LocalStorage->Save();
}

// An advertisement that fails is logged and counts as not watched.
static Later<bool> Show(std::function<Later<bool>(std::string)> show, std::string scene)
{
    try
    {
        co_return co_await show(scene);
    }
    catch (const std::exception& error)
    {
        LogKit::Exception(error);
    }
    co_return false;
}

bool DEZIroReduvav::CanShowRewardAd() const
{
    // The stored switch counts as on until something else has been saved.
    return show && App::LocalStorage->GetData(PrefsDefines::DebugShowAds, true);
}

Later<bool> DEZIroReduvav::ShowRewardedAd(std::string scene)
{
    if (!CanShowRewardAd())
        co_return false;
    LogKit::I("[DEZIroReduvav] ShowRewardedAd");
    // Only an earned reward is timed, so an ad that failed or was broken off doesn't delay the
    // next interstitial.
    bool isEarned = co_await Show(show, scene);
    if (isEarned)
        KeepTime(PrefsDefines::RewardedAdLastShowTimestamp);
    co_return isEarned;
}

bool DEZIroReduvav::IsTimeForInterstitial() const
{
    const RemoteIadsConfig& config = RemoteConfigManager::Instance().iads;
    if (!CanShowRewardAd() || StatisticsManager::BPlay() < config.validation)
        return false;
    // With a gap of 60 s, an interstitial at 900 and a rewarded ad at 1000, the next interstitial
    // may come from 1060 on. At 1030 the log shows -30, the seconds still to wait.
    long long last = std::max(App::LocalStorage->GetTimestamp(PrefsDefines::InterstitialAdLastShowTimestamp),
                              App::LocalStorage->GetTimestamp(PrefsDefines::RewardedAdLastShowTimestamp));
    long long now = Utility::Time::GetTimestamp();
    LogKit::I("[DEZIroReduvav] ShowInterstitialAd LastTimeSecondGapSec" +
              ToText(now - last - config.imp_gap_s));
    return now < last || now - last >= config.imp_gap_s; // before it: the clock was wrong
}

Task DEZIroReduvav::ShowInterstitialAd(std::string scene)
{
    if (!IsTimeForInterstitial())
        co_return;
    LogKit::I("[DEZIroReduvav] ShowInterstitialAd");
    bool isShown = co_await Show(show, scene);
    // A failed ad changes neither the count nor the time, so the next call may try again at once.
    if (!isShown)
        co_return;
    int times = App::LocalStorage->GetCount(PrefsDefines::InterstitialAdShowTimes);
    App::LocalStorage->SetData(PrefsDefines::InterstitialAdShowTimes, times + 1);
    KeepTime(PrefsDefines::InterstitialAdLastShowTimestamp);
}

} // namespace game
