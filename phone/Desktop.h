#pragma once

#include "engine/core/Service.h"
#include "sdk/core/consent/NotificationManager.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/device/PlatformUtils.h"

// What a desktop says when it is asked as a phone.
namespace phone
{

// The networks that are up. Test advertisements need none, so with them there always is one.
class Networks : public sdk::INetworkConnectivityMonitor
{
public:
    explicit Networks(bool isAlwaysThere) : _isAlwaysThere(isAlwaysThere) {}
    sdk::NetworkConnections GetNetConnectivity() override;

private:
    const bool _isAlwaysThere;
};

class Facts : public sdk::IDeviceAgent
{
public:
    sdk::KivoDeviceInfo GetDeviceInfo() override;
};

// Every program may show some.
class Notifications : public sdk::INotificationAgent, public engine::Service
{
public:
    std::string Status() override { return "granted"; }
    engine::Later<std::string> Request() override { co_return Status(); }
};

} // namespace phone
