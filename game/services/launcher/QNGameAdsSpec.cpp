#include "game/services/launcher/QNGameAdsSpec.h"

#include "sdk/ads/runtime/KivoStrataAds.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/consent/PrivacyManager.h"
#include "sdk/core/device/RegionUtils.h"
#include "sdk/core/start/LaunchArgsService.h"

namespace game
{

std::shared_ptr<sdk::KivoAdsSdk> QNGameAdsSpec::BuildAdsSdk()
{
    if (!sdk::RegionUtils::IsEea()) // in the EEA, consent is requested first
        sdk::PrivacyManager::AfterAcceptPrivacy();
    if (sdk::LaunchArgsService::AreMockAdsEnabled()) // test ads: enable all offers that show ads
        sdk::RemoteConfigManager::Instance().RegisterRuntimeDefaultValue("prop_add_config",
                                                                         R"({"enable": true})");
    return std::make_shared<sdk::KivoStrataAds>();
}

} // namespace game
