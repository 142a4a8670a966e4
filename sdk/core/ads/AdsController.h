#pragma once

#include "sdk/core/ads/AdsManager.h"

namespace sdk
{

// How the game shows advertisements. It lives as long as the program, not as a page does: what the player has
// watched counts, whatever screen is open by then.
//
// Each chance to show one is an event, with how it ended. None of these throws. They wait for at least 60
// seconds until advertisements have started: who can't, asks AdsManager::IsInitialized first.
class AdsController : public engine::Service
{
public:
    // The name under which the banner is shown. Empty: the app has none.
    explicit AdsController(std::string bannerScene);

    // Ends when it is gone from the screen, or at once when none comes. The first call only begins to load.
    engine::Later<AdsResult> CheckAndShowInterstitialAd(std::string scene, AdsChecker checker = {},
                                                        float waitAdsAvailableTimeout = 5);
    engine::Later<AdsResult> CheckAndShowNativeInterstitialAd(std::string scene, AdsChecker checker = {},
                                                              float waitAdsAvailableTimeout = 5);
    // Also by the rules of remote configuration.
    engine::Later<AdsResult> ShowInterstitialAd(std::string scene, AdsChecker validator = {});

    // Success: the player has earned the reward. The dialog is shown while it loads; it gets the task that
    // ends with the load, and answers Canceled when the player gives up.
    using LoadingDialog = std::function<engine::Later<AdCause>(engine::Later<AdCause> loaded)>;
    engine::Later<AdsResult> CheckAndShowRewarded(std::string scene, AdsChecker checker = {},
                                                  LoadingDialog loadingDialog = {},
                                                  float waitAdsAvailableTimeout = 5);

    // The reward is earned, while the advertisement may still be on the screen.
    engine::Signal<> userRewarded;

    // The banner shows while it is wanted and loaded.
    void BannerProcessResumed() { _wantsBanner.Change(true); }
    void BannerProcessPaused() { _wantsBanner.Change(false); }
    engine::Value<bool>& ObservableBannerShow() { return _isBannerShown; }

private:
    struct Request;
    engine::Later<AdsResult> CheckAndShow(Request request);
    engine::Later<std::shared_ptr<Ads>> LoadBanner();
    engine::Task FollowBanner(std::string scene);
    void ShowOrHide(bool isShown);

    bool _isPresenting = false; // one at a time
    engine::Value<bool> _wantsBanner, _isBannerShown;
    std::string _bannerWaterfall;
    int _bannerLoads = 0, _failedBannerLoads = 0;
};

} // namespace sdk
