#include "game/services/launcher/QNGameAdsSpec.h"

#include "sdk/core/consent/PrivacyManager.h"
#include "sdk/core/device/RegionUtils.h"

namespace game
{

bool QNGameAdsSpec::BuildAdsSdk()
{
    if (!sdk::RegionUtils::IsEea()) // in the EEA the player is asked first
        sdk::PrivacyManager::AfterAcceptPrivacy();
    return false;
}

} // namespace game
