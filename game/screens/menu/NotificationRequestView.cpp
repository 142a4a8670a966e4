/*
 * Connects the two answers of the popup: closing it also resets the data of the second request in
 * PermissionManager, while agreeing asks for the permission and leaves the popup open here.
 */
#include "game/screens/menu/NotificationRequestView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/PermissionManager.h"

namespace game
{

using Utility::UIButton::AddButtonListener;

void NotificationRequestView::OnEnter()
{
    AddButtonListener(Child("btn_close"), this, [] {
        App::UI->Close<NotificationRequestView>();
        PermissionManager::Instance().ResetSecondRequestData();
    });
    AddButtonListener(Child("btn_ok"), this,
                      [] { PermissionManager::Instance().RequestNotificationPermission(); });
}

} // namespace game
