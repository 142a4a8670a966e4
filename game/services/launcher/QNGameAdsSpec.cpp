#include "game/services/launcher/QNGameAdsSpec.h"

#include "sdk/core/PrivacyManager.h"
#include "sdk/core/RegionUtils.h"

namespace game
{

bool QNGameAdsSpec::BuildAdsSdk()
{
    if (!sdk::RegionUtils::IsEea()) // whose players are asked
        sdk::PrivacyManager::AfterAcceptPrivacy();
    return false;
}

} // namespace game
