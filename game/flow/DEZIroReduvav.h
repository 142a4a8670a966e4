#pragma once

#include "framework/core/Singleton.h"
#include "sdk/core/ads/AdsController.h"

namespace game
{

// Decides when to show rewarded, interstitial and banner ads. A failed ad never stops the game. The name of
// the class has no meaning.
class DEZIroReduvav : public Singleton<DEZIroReduvav>
{
public:
    DEZIroReduvav();

    bool CanShowRewardAd() const; // false: ads are off or not initialized yet, or there is no network
    Signal<> availabilityChanged; // raised when CanShowRewardAd may have changed

    // Shows a rewarded ad. Completes when the ad has closed; true if the reward was earned by then.
    // `grantReward` is called once, as soon as the reward is earned: it isn't lost if the player quits before
    // the ad has closed. Some ad networks report the reward later, after this has completed.
    Future<bool> ShowRewardedAd(std::string scene, std::function<void()> grantReward);

    // Called before each Classic game, and before each stage and Journey level after the first. Shows an
    // interstitial ad if enough stages were cleared and the last ad is long enough ago (RemoteIadsConfig).
    // Completes when the ad has closed, or at once if none is shown.
    Task ShowInterstitialAd(std::string scene);

    // Call with true while a board is on the screen. The banner appears only after enough cleared stages;
    // screens shrink to leave room for it.
    void ShowBannerAd(bool show);

    sdk::AdsController& Controller() { return _ads; } // shows ads whatever the remote config says

    // Debug switch, saved. Off: no ads at all.
    bool IsOpenAdsFunction() const;
    void SetOpenAdsFunction(bool isOpen);

private:
    Task ShowInterstitial(std::string scene);
    bool IsTimeForInterstitial() const;
    void UpdateBannerInset();

    sdk::AdsController _ads{"GameViewScene"};
    std::string _bannerResult; // of the latest ShowBannerAd, as logged
};

} // namespace game
