#include "sdk/core/consent/NotificationManager.h"

#include "engine/host/Device.h"
#include "engine/values/Format.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/PlatformServices.h"

namespace sdk
{

using engine::Format;
using engine::Future;

static std::string CurrentStatus()
{
    return PlatformServices::Query(&INotificationAgent::Status).value_or("denied");
}

bool NotificationManager::IsNotificationPermissionGranted() const
{
    return CurrentStatus() == "granted";
}

static void RegisterChannels()
{
    for (const std::string importance : {"critical", "urgent", "high", "medium"})
    {
        const std::string id = "kivo_push_" + importance;
        PlatformServices::Use<INotificationAgent>([&](INotificationAgent& agent) {
            Log::I(Format("[PUSH] --- RegisterNotificationChannel -> [{0}]  priority:{1}", id, importance));
            agent.RegisterChannel(
                {id, importance, "Push " + importance, "Push notification channel for [" + id + "]"});
        });
    }
}

Future<std::string> NotificationManager::CheckNotificationStatus(bool autoRequest)
{
    const std::string status = CurrentStatus();
    if (!PlatformServices::Find<INotificationAgent>())
        Log::W("[SDK][Noti] --- Agent is missing, return default status: " + status);
    Log::I("[SDK] ---- Set Notification Permission: " + status);
    _status.Set(status);
    RegisterChannels();
    if (autoRequest) // a later answer is published, too
        co_await engine::Any(RequestNotificationPermission().Over(), engine::RealSeconds(30));
    else
        Log::I("[SDK] ---- AutoNotificationPermission is OFF, Project should request permission own.");
    co_return _status.Get();
}

Future<std::string> NotificationManager::RequestNotificationPermission()
{
    Log::I("[SDK] ---- RequestNotificationPermission");
    std::string status;
    try
    {
        if (auto agent = PlatformServices::Find<INotificationAgent>())
            status = co_await agent->Request();
        else
            status = "denied";
    }
    catch (const std::exception& error)
    {
        Log::E("RequestNotificationPermission failed", "", &error);
    }
    Log::I("[SDK] ---- Set Notification Permission: " + status);
    if (!status.empty())
        _status.Set(status);
    if (status == "granted")
        RegisterChannels();
    co_return status;
}

void NotificationManager::ConsumeReddot()
{
    PlatformServices::Use<INotificationAgent>([](INotificationAgent& agent) { agent.ConsumeReddot(); });
}

void NotificationManager::ClearAllNotifications()
{
    PlatformServices::Use<INotificationAgent>(
        [](INotificationAgent& agent) { agent.ClearAllNotifications(); });
}

void NotificationManager::ConsumeReddotOnResume()
{
    engine::ThisDevice().focused.Connect(this, [this](bool hasFocus) {
        Log::I(Format("[SDK] hasFocus = {0}", hasFocus));
        if (!hasFocus)
            return;
        if (!IsNotificationPermissionGranted())
            return Log::I("[SDK] Notification permission not granted, skip auto-consuming reddot");
        const bool isEnabled = KivoSdk::Deployment().AutoConsumeNotificationReddot;
        Log::I(Format("[SDK] AutoConsumeNotificationReddot config: {0}", isEnabled));
        if (isEnabled)
            ConsumeReddot();
    });
}

} // namespace sdk
