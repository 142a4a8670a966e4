#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "engine/core/Value.h"
#include <string>

namespace sdk
{

class INotificationAgent
{
public:
    virtual ~INotificationAgent() = default;
    virtual std::string Status() = 0;                 // "granted" or "denied"
    virtual engine::Later<std::string> Request() = 0; // asks the player, where the system wants that
};

// Whether the game may call the player back with a notification. Denied where nobody could show one.
class NotificationManager : public engine::Service
{
public:
    static NotificationManager& Instance() { return engine::The<NotificationManager>(); }

    // Publishes the status. `autoRequest` asks for the permission, too.
    engine::Later<std::string> CheckNotificationStatus(bool autoRequest);

    engine::Later<std::string> RequestNotificationPermission(); // gives the new status
    bool IsNotificationPermissionGranted() const;
    engine::Value<std::string>& ObservableNotificationStatus() { return _status; } // empty: not known yet

private:
    engine::Value<std::string> _status;
};

} // namespace sdk
