#pragma once

#include "sdk/ads/runtime/StrataAdsConfigStore.h"
#include "sdk/ads/runtime/StrataAdsUnit.h"

namespace sdk
{

// Settings of the mock ads (test ads). Only --kivo_debug=true with --kivo_enable_mock=true enables them. The
// native side gets them before its ads SDK is initialized.
struct MockAdsConfig
{
    bool enable_mock = false, force_load_failed = false;
    double reward_revenue = 0, interstitial_revenue = 0, banner_revenue = 0, mrec_revenue = 0;

    void Fields(auto& field)
    {
        field("enable_mock", enable_mock), field("force_load_failed", force_load_failed);
        field("reward_revenue", reward_revenue), field("interstitial_revenue", interstitial_revenue);
        field("banner_revenue", banner_revenue), field("mrec_revenue", mrec_revenue);
    }
};

// Shows ads through the native ads SDK. The app returns it from IAdsSpecDelegate::BuildAdsSdk.
class KivoStrataAds : public KivoAdsSdk
{
public:
    KivoStrataAds(); // starts to listen for paid impressions

    engine::Future<bool> InitSdk(KivoUser user) override;

    // Creates one instance per ad unit, on the first call. Completes with nullptr on failure; then call again.
    engine::Future<std::shared_ptr<Ads>> GetAds(AdType type, std::string unitId) override;

    // Passes requests on to StrataAdsService::Invoke. These have arguments:
    //     "setMockAdsConfig" {"reward_revenue": 0.5}      missing members keep their values
    //     "TrackEvent" {"name": "level_end", "params": {}}
    //     "openDebugger" "ADMOB"                          the ad platform; default: MAX
    //     "updateOrientation" 1                           0: portrait, 1: landscape
    //     "updateUid2Token" ".."
    engine::Future<KivoValue> Invoke(std::string method, KivoValue arguments) override;

private:
    void InjectClientBidders();
    StrataAds::StrataAdsProfile ProfileFor(const KivoUser& user) const;
    engine::Future<std::shared_ptr<Ads>> CreateAds(AdType type, std::string unitId);
    engine::Future<std::shared_ptr<StrataAds::StrataAdsEngine>> CreateEngine(StrataAds::AdType format,
                                                                             std::string unitId);
    engine::Future<KivoValue> SetMockAdsConfig(std::string method, KivoValue changes);

    std::shared_ptr<StrataAdsConfigStore> _configs;
    MockAdsConfig _mock;
    // By type and ad unit, including those still being created.
    std::map<std::pair<AdType, std::string>, engine::Future<std::shared_ptr<Ads>>> _ads;
};

} // namespace sdk
