/*
 * Sets the lock text when the view is shown: what is left until the unlock if the remote config
 * enables the journey, a "soon" text otherwise.
 */
#include "game/screens/JourneyView.h"

#include "game/flow/JourneyLogic.h"
#include "game/flow/RemoteConfigManager.h"
#include "game/screens/LocalizationUtil.h"

namespace game
{

void JourneyView::OnShow()
{
    Child("txt_lock")->text =
        RemoteConfigManager::Instance().journey.enable
            ? LocalizationUtil::Translate("k_journey_lock_desc", JourneyLogic::GetLeftCountToUnlock())
            : LocalizationUtil::Translate("k_journey_soon");
}

} // namespace game
