#pragma once

#include "sdk/ads/bridge/StrataAdsService.h"
#include "sdk/core/ads/Ads.h"
#include "sdk/core/analytics/ImpressionData.h"

namespace sdk
{

// An advertisement of the phone as the SDK wants it. The wrappers `StrataAdsBanner` to `StrataAdsRewarded`
// differ in their type only.
class StrataAdsUnit : public Ads
{
public:
    StrataAdsUnit(AdType type, std::shared_ptr<StrataAds::StrataAdsEngine> engine, std::string profileId);

protected:
    engine::Later<AdCause> RequestLoad() override;
    engine::Later<AdCause> RequestShow(std::string scene) override;
    engine::Later<bool> RequestHide() override;
    engine::Later<AdState> GetState() override; // a banner can't be asked: what its events have told

private:
    void Hear(const StrataAds::RelayEvent& event);
    bool IsOfEarlierLoad(const StrataAds::StrataAd& ad);

    std::shared_ptr<StrataAds::StrataAdsEngine> _engine;
    const std::string _profileId;
    std::vector<long long> _loads; // their trace ids, as they were first heard of
};

// What reports say of an event, in this order: {"ad_platform": "MAX", "ad_source": "unknown", ..}.
namespace StrataAdsRelayEventBundleFactory
{
KivoMap Build(const StrataAds::RelayEvent& event, const std::string& scene, const std::string& profileId);
ImpressionData BuildRevenuePaidBundle(const StrataAds::StrataAd& ad, const std::string& profileId);
} // namespace StrataAdsRelayEventBundleFactory

} // namespace sdk
