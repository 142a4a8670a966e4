#pragma once

#include "sdk/core/ads/AdsManager.h"
#include <set>

namespace sdk
{

// Shows interstitial, rewarded and banner ads for the game. A service, so that a reward counts even if the
// page that requested the ad has closed. An app has one, which it keeps until it ends.
//
// Each request is logged as an ad opportunity with its result. These functions never throw. They first wait
// up to `waitSeconds`, limited to 60 .. 3600, for the ads SDK to initialize, which needs a network. A screen
// that opens after the ad must not wait for that:
//     if (AdsManager::Instance().IsInitialized())
//         co_await ads.ShowInterstitialAd("next_stage");
class AdsController : public engine::Service
{
public:
    // `bannerScene` is the banner's scene name in reports, and that of ad opportunities without a scene. Empty:
    // the app has no banner.
    explicit AdsController(std::string bannerScene, bool loadsBanner = true);

    // While it is false, the banner isn't loaded for the first time, nor shown: for users who have paid, say.
    // Begins with `loadsBanner`.
    engine::Value<bool> loadBannerWhenReady;

    // Completes when the ad has closed, or at once if none is loaded: then it only starts loading one.
    engine::Future<AdsResult> CheckAndShowInterstitialAd(std::string scene, AdsChecker checker = {},
                                                         float waitSeconds = 60);
    engine::Future<AdsResult> CheckAndShowNativeInterstitialAd(std::string scene, AdsChecker checker = {},
                                                               float waitSeconds = 60);
    // Also applies the remote config rules: InterstitialRules and the minimum interval between ads.
    engine::Future<AdsResult> ShowInterstitialAd(std::string scene, AdsChecker validator = {});

    // Success: the reward was earned. `reward` runs once, as soon as it is earned: while the ad is on screen,
    // or even after this call has completed with RewardedFailed.
    //
    // `loadingDialog` is shown while the ad loads. It receives the loading task and returns its result, or
    // Canceled if the user cancels. Without one, this fails at once if no ad is loaded.
    using LoadingDialog = std::function<engine::Future<AdCause>(engine::Future<AdCause> loaded)>;
    engine::Future<AdsResult> CheckAndShowRewarded(std::string scene, std::function<void()> reward = {},
                                                   LoadingDialog loadingDialog = {}, AdsChecker checker = {},
                                                   float waitSeconds = 60);

    // Resumed shows the banner once it is loaded, Paused hides it. If several pages have the banner, each
    // passes `this`, and the banner is shown while any of them is resumed. Each also calls Paused in OnDispose,
    // as a page isn't paused when it closes.
    void BannerProcessResumed(const void* page = nullptr)
    {
        _bannerPages.insert(page);
        _wantsBanner.SetIfDifferent(true);
    }
    void BannerProcessPaused(const void* page = nullptr)
    {
        _bannerPages.erase(page);
        _wantsBanner.SetIfDifferent(!_bannerPages.empty());
    }
    engine::Value<bool>& ObservableBannerShow() { return _isBannerShown; }

private:
    engine::Future<std::shared_ptr<Ads>> LoadBanner();
    engine::Task BannerLoop(std::string scene);
    engine::Task ShowOnPages(std::shared_ptr<Ads> banner, std::string scene);
    void ShowOrHide(bool isShown);

    const std::string _scene; // of ad opportunities without one
    engine::Value<bool> _wantsBanner, _isBannerShown;
    std::set<const void*> _bannerPages; // those that are resumed
    std::string _bannerWaterfall;
    int _bannerLoads = 0, _failedBannerLoads = 0;
};

} // namespace sdk
