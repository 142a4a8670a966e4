#pragma once

#include "engine/tasks/Future.h"
#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include <string>

namespace sdk
{

// A category of push messages, which users can switch off one by one in the system settings.
struct NotificationChannel
{
    std::string Id;         // messages name their channel by it
    std::string Importance; // "critical", "urgent", "high" or "medium"
    std::string Name, Description;
};

class INotificationAgent
{
public:
    virtual ~INotificationAgent() = default;
    virtual std::string Status() = 0;                           // "granted" or "denied"
    virtual engine::Future<std::string> Request() = 0;          // prompts the user if the system requires it
    virtual void RegisterChannel(const NotificationChannel&) {} // may be called again with the same one
    virtual void ConsumeReddot() {}         // removes the notification badge from the app icon
    virtual void ClearAllNotifications() {} // removes those of this app that the system still shows
};

// Permission to show notifications: "granted" or "denied". Always denied on platforms without notifications.
class NotificationManager : public engine::Service
{
public:
    static NotificationManager& Instance() { return engine::The<NotificationManager>(); }

    // Registers the channels for push messages, and reads and publishes the status. `autoRequest` also requests
    // the permission, and waits up to 30 s for the answer.
    engine::Future<std::string> CheckNotificationStatus(bool autoRequest);

    // Returns the new status when the user has answered; empty if the request failed.
    engine::Future<std::string> RequestNotificationPermission();

    // Removes the notification badge now if the app has the focus, and whenever it gets it. Only if the app has
    // enabled it, see Deployment::AutoConsumeNotificationReddot.
    void ConsumeReddotOnResume();

    void ConsumeReddot();         // removes the notification badge now
    void ClearAllNotifications(); // removes those of this app that the system still shows

    bool IsNotificationPermissionGranted() const;
    engine::Value<std::string>& ObservableNotificationStatus() { return _status; } // empty: not known yet

private:
    engine::Value<std::string> _status;
};

} // namespace sdk
