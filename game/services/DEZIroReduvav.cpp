#include "game/services/DEZIroReduvav.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/utility/Time.h"
#include "game/flow/PrefsDefines.h"
#include "game/flow/RemoteConfigManager.h"
#include "game/services/StatisticsManager.h"
#include <charconv>

namespace game
{

using namespace PrefsDefines;

// Unix seconds, 0 when none was shown yet. Early versions kept them as a number.
static long long LastShown(const char* key)
{
    std::string text = App::LocalStorage->GetData(key, "");
    long long seconds = 0;
    std::from_chars(text.data(), text.data() + text.size(), seconds);
    return seconds > 0 ? seconds : std::max(App::LocalStorage->GetData(key, 0), 0);
}

static void HasShown(const char* key)
{
    App::LocalStorage->SetData(key, ToText(Utility::Time::GetTimestamp()));
    App::LocalStorage->Save();
}

// What goes wrong in an advertisement is none of the player's business.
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
    return show && App::LocalStorage->GetData(DebugShowAds, true);
}

Later<bool> DEZIroReduvav::ShowRewardedAd(std::string scene)
{
    if (!CanShowRewardAd())
        co_return false;
    LogKit::I("[DEZIroReduvav] ShowRewardedAd");
    bool isEarned = co_await Show(show, scene);
    if (isEarned)
        HasShown(RewardedAdLastShowTimestamp);
    co_return isEarned;
}

bool DEZIroReduvav::IsTimeForInterstitial() const
{
    const RemoteIadsConfig& config = RemoteConfigManager::Instance().iads;
    if (!CanShowRewardAd() || StatisticsManager::BPlay() < config.validation)
        return false;
    long long last =
        std::max(LastShown(InterstitialAdLastShowTimestamp), LastShown(RewardedAdLastShowTimestamp));
    return last == 0 || Utility::Time::GetTimestamp() - last >= config.imp_gap_s;
}

Task DEZIroReduvav::ShowInterstitialAd(std::string scene)
{
    if (!IsTimeForInterstitial())
        co_return;
    LogKit::I("[DEZIroReduvav] ShowInterstitialAd");
    bool isShown = co_await Show(show, scene);
    if (!isShown)
        co_return;
    int times = App::LocalStorage->GetCount(InterstitialAdShowTimes);
    App::LocalStorage->SetData(InterstitialAdShowTimes, times + 1);
    HasShown(InterstitialAdLastShowTimestamp);
}

} // namespace game
