#pragma once

#include "sdk/ads/bridge/StrataAdsService.h"
#include "sdk/ads/runtime/StrataAdsConfigStore.h"
#include "sdk/core/ads/Ads.h"

namespace sdk
{

// Connects an ad of the native ads SDK to the SDK's interface for ads. For all formats.
class StrataAdsUnit : public Ads
{
public:
    StrataAdsUnit(AdType type, std::shared_ptr<StrataAds::StrataAdsEngine> engine,
                  std::shared_ptr<const StrataAdsConfigStore> configs);

protected:
    engine::Future<AdCause> RequestLoad() override;
    engine::Future<AdCause> RequestShow(std::string scene) override;
    engine::Future<bool> RequestHide() override;
    engine::Future<AdState> GetState() override;
    engine::Future<bool> RequestDispose() override;

private:
    void OnEvent(const StrataAds::RelayEvent& event);

    std::shared_ptr<StrataAds::StrataAdsEngine> _engine;
    const std::shared_ptr<const StrataAdsConfigStore> _configs; // for its profile id, which may change
    double _loadStartedAt = 0; // when the last load was requested, in Clock::Real() seconds
};

} // namespace sdk
