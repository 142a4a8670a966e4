#pragma once

#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
#include "sdk/ads/bridge/StrataAdsProfile.h"
#include <map>

namespace sdk
{

// Provides the config that an ad is created from: a file on the CDN that the remote config names
// ("strata_ads_engine_profiles"), or as a fallback the ad unit ids of the app. Mock ads have fixed configs.
class StrataAdsConfigStore : public engine::Service
{
public:
    explicit StrataAdsConfigStore(bool isMock) : _isMock(isMock) {}

    // Throws on failure: use DefaultConfig then. Native interstitials have only that.
    engine::Future<std::string> RequestAdEngineConfig(StrataAds::AdType adType);
    static std::string DefaultConfig(StrataAds::AdType adType,
                                     const std::string& unitId = ""); // "": the app's

    // The ad platforms to initialize: "strata_ads_init_parameters" in the remote config.
    std::vector<StrataAds::AdPlatformType> ConfigPlatforms() const;
    const std::string& ProfileId() const { return _profileId; } // for analytics; empty if there is none

private:
    engine::Future<std::string> RequestPath(StrataAds::AdType adType);
    engine::Future<std::string> Download(std::string path);

    const bool _isMock;
    std::map<std::string, std::string> _files; // downloaded configs, by path
    std::string _profileId;
};

} // namespace sdk
