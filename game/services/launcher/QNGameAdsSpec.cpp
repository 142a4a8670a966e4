#include "game/services/launcher/QNGameAdsSpec.h"

#include "sdk/core/PrivacyManager.h"
#include "sdk/core/RegionUtils.h"

namespace game
{

std::shared_ptr<sdk::KivoAdsSdk> QNGameAdsSpec::BuildAdsSdk()
{
    if (!sdk::RegionUtils::IsEea()) // whose players are asked
        sdk::PrivacyManager::AfterAcceptPrivacy();
    return nullptr;
}

} // namespace game
