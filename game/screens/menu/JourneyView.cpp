#include "game/screens/menu/JourneyView.h"

#include "game/flow/JourneyLogic.h"
#include "game/flow/player/RemoteConfigManager.h"
#include "game/screens/common/LocalizationUtil.h"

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
