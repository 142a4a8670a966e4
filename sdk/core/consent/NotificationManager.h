#pragma once

#include <string>

// Whether the game may call the player back with a notification. A desktop lets every program do so.
namespace sdk::NotificationManager
{

inline std::string RequestNotificationPermission()
{
    return "granted";
}
inline bool IsNotificationPermissionGranted()
{
    return RequestNotificationPermission() == "granted";
}

} // namespace sdk::NotificationManager
