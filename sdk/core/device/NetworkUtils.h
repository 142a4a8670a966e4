#pragma once

#include "engine/tasks/Future.h"
#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include <string>
#include <vector>

namespace sdk
{

enum class NetworkConnection { Bluetooth, Wifi, Ethernet, Mobile, None, VPN, Other };
using NetworkConnections = std::vector<NetworkConnection>;

// Polled every 10 seconds. An implementation that is notified of changes should have it polled at once, too.
// This works on any thread:
//     engine::PostToMain([] { NetworkUtils::Instance().RefreshConnectivityStatus(); });
class INetworkConnectivityMonitor
{
public:
    virtual ~INetworkConnectivityMonitor() = default;
    virtual NetworkConnections GetNetConnectivity() = 0; // called on a worker thread
};

// The active networks, and those before the last change.
struct ConnectivityTrack
{
    NetworkConnections ActiveNetworks, LastActiveNetworks;
    int UpdateCount = 0; // number of updates so far; 0: not checked yet

    bool First() const { return UpdateCount <= 1; } // there is no previous state to compare with

    NetworkConnection PrimaryNetwork() const; // prefers Wi-Fi, then mobile, then any other
    NetworkConnection LastPrimaryNetwork() const;

    friend bool operator==(const ConnectivityTrack&, const ConnectivityTrack&) = default;
};

// Polls the network connectivity every 10 seconds on a worker thread. Notifies observers of each change, and
// once at the start of each day (UTC).
class NetworkUtils : public engine::Service
{
public:
    static NetworkUtils& Instance() { return engine::The<NetworkUtils>(); }

    void Initialize();
    engine::Task RefreshConnectivityStatus(); // polls now

    engine::Value<ConnectivityTrack>& ObservableConnectivityTrack() { return _track; }
    NetworkConnection CurrentConnectivityStatus() const { return _track.Get().PrimaryNetwork(); }
    bool IsNetworkConnected() const { return IsValidNetwork(CurrentConnectivityStatus()); }
    std::string CurrentNetworkName() const { return NameOf(_track.Get().ActiveNetworks); }

    static bool IsValidNetwork(NetworkConnection network);         // Wi-Fi, Ethernet or mobile
    static std::string NameOf(const NetworkConnections& networks); // "wifi", "wifi-vpn", "none"

private:
    engine::Task PollLoop();
    void UpdateConnectivityStatus(const NetworkConnections& networks);

    engine::Value<ConnectivityTrack> _track;
    int _lastStartedPoll = 0, _lastUsedPoll = 0; // polls are numbered, as several can run at once
    int _lastDay = 0;                            // day of the last poll: yyyyMMdd in UTC
};

} // namespace sdk
