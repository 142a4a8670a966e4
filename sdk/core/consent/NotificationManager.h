#pragma once

#include "engine/tasks/Future.h"
#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include <string>

namespace sdk
{

class INotificationAgent
{
public:
    virtual ~INotificationAgent() = default;
    virtual std::string Status() = 0;                  // "granted" or "denied"
    virtual engine::Future<std::string> Request() = 0; // prompts the user if the system requires it
    virtual void ConsumeReddot() {}                    // removes the notification badge from the app icon
};

// Permission to show notifications: "granted" or "denied". Always denied on platforms without notifications.
class NotificationManager : public engine::Service
{
public:
    static NotificationManager& Instance() { return engine::The<NotificationManager>(); }

    // Reads and publishes the status. `autoRequest` also requests the permission, and waits up to 30 s for
    // the answer.
    engine::Future<std::string> CheckNotificationStatus(bool autoRequest);

    // Returns the new status when the user has answered; empty if the request failed.
    engine::Future<std::string> RequestNotificationPermission();

    // Removes the notification badge now if the app has the focus, and whenever it gets it. Only if the app has
    // enabled it, see Deployment::AutoConsumeNotificationReddot.
    void ConsumeReddotOnResume();

    bool IsNotificationPermissionGranted() const;
    engine::Value<std::string>& ObservableNotificationStatus() { return _status; } // empty: not known yet

private:
    engine::Value<std::string> _status;
};

} // namespace sdk
