#pragma once

#include <functional>
#include <string>

// Requests Android runtime permissions.
namespace game::PermisionKit
{

// Android API calls, to be set by the platform code. Empty on all other platforms.
struct AndroidPhone
{
    std::function<int()> GetAndroidSystemVersion; // its API level
    std::function<bool(const std::string& permission)> HasPermission;
    std::function<void(const std::string& permission)> RequestPermission;
};
inline AndroidPhone phone;

// Asks for the permission POST_NOTIFICATIONS, which apps need since Android 13 (API level 33) to show
// notifications. Does nothing on other platforms.
void RequestPushNotifications();

} // namespace game::PermisionKit
