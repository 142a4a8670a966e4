#include "game/screens/menu/NotificationRequestView.h"

#include "game/flow/PermissionManager.h"
#include "game/screens/common/Popup.h"

namespace game
{

void NotificationRequestView::OnEnter()
{
    CloseOnTap(this, [] { PermissionManager::Instance().ResetSecondRequestData(); });
    Utility::UIButton::AddButtonListener(
        Child("btn_ok"), this, [] { PermissionManager::Instance().RequestNotificationPermission(); });
}

} // namespace game
