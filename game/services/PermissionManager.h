#pragma once

#include "framework/core/Singleton.h"

namespace game
{

// Asks for the permission to show notifications, where the phone withholds it: at first the system asks,
// once the player has cleared some stages. After a refusal the game explains itself a week later, in
// NotificationRequestView. A second refusal is the last.
class PermissionManager : public Singleton<PermissionManager>
{
public:
    bool CheckNotificationPermission();   // when it is time; true: the system asks
    Task RequestNotificationPermission(); // the player agrees to be asked
    void ResetSecondRequestData();        // not now

private:
    void ProcessSecondNotificationPermission(bool isGranted);
};

} // namespace game
