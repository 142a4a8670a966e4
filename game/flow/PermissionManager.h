#pragma once

#include "framework/core/Singleton.h"

namespace game
{

// Requests the notification permission, with the system dialog after some cleared stages. If the player
// refuses, NotificationRequestView explains the request a week later. A second refusal is final.
class PermissionManager : public Singleton<PermissionManager>
{
public:
    bool CheckNotificationPermission();   // asks when it is time to; true: with the system dialog
    Task RequestNotificationPermission(); // shows the system dialog
    void ResetSecondRequestData();        // the player has closed NotificationRequestView: ask again later

private:
    void ProcessSecondNotificationPermission(bool isGranted);
};

} // namespace game
