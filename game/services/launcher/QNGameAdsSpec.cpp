#include "game/services/launcher/QNGameAdsSpec.h"

#include "sdk/core/services/PrivacyManager.h"
#include "sdk/core/services/RegionUtils.h"

namespace game
{

bool QNGameAdsSpec::BuildAdsSdk()
{
    if (!sdk::RegionUtils::IsEea()) // whose players are asked
        sdk::PrivacyManager::AfterAcceptPrivacy();
    return false;
}

} // namespace game
