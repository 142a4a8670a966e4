#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "sdk/ads/bridge/StrataAdsProfile.h"
#include <map>

namespace sdk
{

// From what an advertisement is made: a file of the content server that remote configuration names
// ("strata_ads_engine_profiles"), or, when that can't be had, the ids of the app itself. Test advertisements
// need neither. It is all the providers, too, `MockRemoteAdEngineConfigProvider` among them.
class StrataAdsConfigStore : public engine::Service
{
public:
    explicit StrataAdsConfigStore(bool isForTests) : _isForTests(isForTests) {}

    engine::Later<std::string> RequestAdEngineConfig(StrataAds::AdType adType); // throws: then take the next
    static std::string DefaultConfig(StrataAds::AdType adType);

    std::vector<StrataAds::AdPlatformType> ConfigPlatforms() const; // "strata_ads_init_parameters"
    const std::string& ProfileId() const { return _profileId; }     // for reports; empty: none

private:
    engine::Later<std::string> RequestPath(StrataAds::AdType adType);
    engine::Later<std::string> Download(std::string path);

    const bool _isForTests;
    std::map<std::string, std::string> _files; // by path
    std::string _profileId;
};

} // namespace sdk
