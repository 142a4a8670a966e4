#pragma once

#include <functional>
#include <string>

// Asks the player of an Android phone for the permissions that the game needs.
namespace game::PermisionKit
{

// The answers of an Android phone. Empty elsewhere.
struct AndroidPhone
{
    std::function<int()> GetAndroidSystemVersion; // its API level
    std::function<bool(const std::string& permission)> HasPermission;
    std::function<void(const std::string& permission)> RequestPermission;
};
inline AndroidPhone phone;

// Since Android 13 a game may only notify after that. Does nothing where there is no such phone.
void RequestPushNotifications();

} // namespace game::PermisionKit
