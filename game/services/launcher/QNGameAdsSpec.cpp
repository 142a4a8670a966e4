#include "game/services/launcher/QNGameAdsSpec.h"

#include "sdk/ads/runtime/KivoStrataAds.h"
#include "sdk/core/consent/PrivacyManager.h"
#include "sdk/core/device/RegionUtils.h"

namespace game
{

std::shared_ptr<sdk::KivoAdsSdk> QNGameAdsSpec::BuildAdsSdk()
{
    if (!sdk::RegionUtils::IsEea()) // in the EEA, consent is requested first
        sdk::PrivacyManager::AfterAcceptPrivacy();
    return std::make_shared<sdk::KivoStrataAds>();
}

} // namespace game
