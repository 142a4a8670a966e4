#pragma once

#include "sdk/ads/bridge/StrataAdRecords.h"
#include "sdk/core/analytics/ImpressionData.h"

// Converts events of the native ads SDK into the parameters of the SDK's ad events.
namespace sdk::StrataAdsRelayEventBundleFactory
{

// Returns {"ad_platform": "MAX", "ad_source": .., ..}, in the order in which analytics events list them.
KivoMap Build(const StrataAds::RelayEvent& event, const std::string& scene, const std::string& profileId);

ImpressionData BuildRevenuePaidBundle(const StrataAds::StrataAd& ad, const std::string& profileId);

} // namespace sdk::StrataAdsRelayEventBundleFactory
