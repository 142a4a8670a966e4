#include "game/screens/menu/NotificationRequestView.h"

#include "game/screens/common/Popup.h"
#include "game/services/PermissionManager.h"

namespace game
{

void NotificationRequestView::OnEnter()
{
    CloseOnTap(this, [] { PermissionManager::Instance().ResetSecondRequestData(); });
    Utility::UIButton::AddButtonListener(
        Child("btn_ok"), this, [] { PermissionManager::Instance().RequestNotificationPermission(); });
}

} // namespace game
