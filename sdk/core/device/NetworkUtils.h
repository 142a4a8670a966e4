#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "engine/core/Value.h"
#include <string>
#include <vector>

namespace sdk
{

enum class NetworkConnection { Bluetooth, Wifi, Ethernet, Mobile, None, VPN, Other };
using NetworkConnections = std::vector<NetworkConnection>;

class INetworkConnectivityMonitor
{
public:
    virtual ~INetworkConnectivityMonitor() = default;
    virtual NetworkConnections GetNetConnectivity() = 0; // called on another thread
};

// Which networks there are, and which there were before.
struct ConnectivityTrack
{
    NetworkConnections ActiveNetworks, LastActiveNetworks;
    int Looks = 0; // so many changes were seen; 0: nobody has looked yet

    bool First() const { return Looks <= 1; } // what was before is not known

    NetworkConnection PrimaryNetwork() const; // Wi-Fi before mobile before any other
    NetworkConnection LastPrimaryNetwork() const;

    friend bool operator==(const ConnectivityTrack&, const ConnectivityTrack&) = default;
};

// Looks at the networks every few seconds, beside the frames. It tells of a change, and once more on each
// new day.
class NetworkUtils : public engine::Service
{
public:
    static NetworkUtils& Instance() { return engine::The<NetworkUtils>(); }

    void Initialize();
    engine::Task RefreshConnectivityStatus(); // looks now

    engine::Value<ConnectivityTrack>& ObservableConnectivityTrack() { return _track; }
    NetworkConnection CurrentConnectivityStatus() const { return _track.Get().PrimaryNetwork(); }
    bool IsNetworkConnected() const { return IsValidNetwork(CurrentConnectivityStatus()); }
    std::string CurrentNetworkName() const { return NameOf(_track.Get().ActiveNetworks); }

    static bool IsValidNetwork(NetworkConnection network);         // Wi-Fi, a cable or a mobile one
    static std::string NameOf(const NetworkConnections& networks); // "wifi", "wifi-vpn", "none"

private:
    engine::Task Watch();
    void UpdateConnectivityStatus(const NetworkConnections& networks);

    engine::Value<ConnectivityTrack> _track;
    int _lastDay = 0; // on which it has told
};

} // namespace sdk
