#pragma once

#include "engine/tree/Service.h"
#include "sdk/core/consent/NotificationManager.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/device/PlatformUtils.h"

// Desktop implementations of the SDK's platform interfaces for network, device info and notifications.
namespace phone
{

// Reports the network connections that are up. With isAlwaysOnline it always reports Wi-Fi, for test ads,
// which need no network.
class DesktopConnectivityMonitor : public sdk::INetworkConnectivityMonitor
{
public:
    explicit DesktopConnectivityMonitor(bool isAlwaysOnline) : _isAlwaysOnline(isAlwaysOnline) {}
    sdk::NetworkConnections GetNetConnectivity() override;

private:
    const bool _isAlwaysOnline;
};

class DesktopDeviceAgent : public sdk::IDeviceAgent
{
public:
    sdk::KivoDeviceInfo GetDeviceInfo() override;
};

// Notifications need no permission on a desktop, so it is always granted.
class DesktopNotificationAgent : public sdk::INotificationAgent, public engine::Service
{
public:
    std::string Status() override { return "granted"; }
    engine::Future<std::string> Request() override { co_return Status(); }
};

} // namespace phone
