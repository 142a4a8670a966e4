#include "framework/utility/PermisionKit.h"

#include "engine/values/Format.h"
#include "framework/core/LogKit.h"

namespace game
{

void PermisionKit::RequestPushNotifications()
try
{
    const std::string permission = "android.permission.POST_NOTIFICATIONS";
    int sdkInt = phone.GetAndroidSystemVersion();
    LogKit::I(engine::Format("sdkInt = {0}", sdkInt));
    if (sdkInt <= 32)
        return;
    bool hasPermission = phone.HasPermission(permission);
    LogKit::I(engine::Format("hasPermission = {0}", hasPermission));
    if (!hasPermission)
        phone.RequestPermission(permission);
}
catch (const std::exception&)
{
    // Not on Android, or the call failed: the game goes on without notifications.
}

} // namespace game
