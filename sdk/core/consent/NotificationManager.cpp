#include "sdk/core/consent/NotificationManager.h"

#include "engine/core/Format.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/PlatformServices.h"

namespace sdk
{

using engine::Future;

static std::string CurrentStatus()
{
    try
    {
        if (auto agent = PlatformServices::Find<INotificationAgent>())
            return agent->Status();
    }
    catch (const std::exception& error)
    {
        Log::E("The notification status can't be read", "", &error);
    }
    return "denied";
}

bool NotificationManager::IsNotificationPermissionGranted() const
{
    return CurrentStatus() == "granted";
}

Future<std::string> NotificationManager::CheckNotificationStatus(bool autoRequest)
{
    const std::string status = CurrentStatus();
    if (!PlatformServices::Find<INotificationAgent>())
        Log::W("[SDK][Noti] --- Agent is missing, return default status: " + status);
    Log::I("[SDK] ---- Set Notification Permission: " + status);
    _status.Set(status);
    if (autoRequest)
        co_return co_await RequestNotificationPermission();
    Log::I("[SDK] ---- AutoNotificationPermission is OFF, Project should request permission own.");
    co_return status;
}

Future<std::string> NotificationManager::RequestNotificationPermission()
{
    Log::I("[SDK] ---- RequestNotificationPermission");
    std::string status = CurrentStatus();
    try
    {
        if (auto agent = PlatformServices::Find<INotificationAgent>())
        {
            Future<std::string> answer = agent->Request();
            co_await engine::Any(answer.Over(), engine::RealSeconds(30));
            if (answer.Running())
                answer.Stop();
            else
                status = co_await answer;
        }
    }
    catch (const std::exception& error)
    {
        Log::E("RequestNotificationPermission failed", "", &error);
    }
    Log::I("[SDK] ---- Set Notification Permission: " + status);
    if (!status.empty())
        _status.Set(status);
    co_return status;
}

} // namespace sdk
