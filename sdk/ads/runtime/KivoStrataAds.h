#pragma once

#include "sdk/ads/runtime/StrataAdsConfigStore.h"
#include "sdk/ads/runtime/StrataAdsUnit.h"

namespace sdk
{

// How test advertisements behave. Nothing but --kivo_debug with --kivo_enable_mock switches them on; the
// phone is told before it starts.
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

// What the game hands to the SDK so that it can show advertisements: those of the phone.
class KivoStrataAds : public KivoAdsSdk
{
public:
    KivoStrataAds(); // hears of paid impressions from now on

    engine::Later<bool> InitSdk(KivoUser user) override;

    // One of each type, made when it is first asked for. Null: it can't be made; the next call tries again.
    engine::Later<std::shared_ptr<Ads>> GetAds(AdType type) override;

    // The phone's own commands, and these:
    //     "setMockAdsConfig" {"reward_revenue": 0.5}      what isn't named stays
    //     "TrackEvent" {"name": "level_end", "params": {}}
    engine::Later<KivoValue> Invoke(std::string method, KivoValue arguments) override;

private:
    void InjectClientBidders();
    StrataAds::StrataAdsProfile ProfileFor(const KivoUser& user) const;
    engine::Later<std::shared_ptr<Ads>> Make(AdType type);
    engine::Later<std::shared_ptr<StrataAds::StrataAdsEngine>> MakeEngine(StrataAds::AdType format);
    engine::Later<KivoValue> SetMockAdsConfig(KivoValue changes);

    std::unique_ptr<StrataAdsConfigStore> _configs;
    MockAdsConfig _mock;
    std::map<AdType, engine::Later<std::shared_ptr<Ads>>> _ads; // also while one is being made
};

} // namespace sdk
