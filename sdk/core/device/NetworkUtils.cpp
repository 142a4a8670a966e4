#include "sdk/core/device/NetworkUtils.h"

#include "engine/tasks/Threads.h"
#include "engine/values/Format.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/values/Dates.h"
#include <algorithm>

namespace sdk
{

using engine::Format;
using engine::Task;

static constexpr auto Tag = "Connectivity";

static bool Has(const NetworkConnections& networks, NetworkConnection network)
{
    return std::ranges::count(networks, network);
}

static NetworkConnection PrimaryOf(const NetworkConnections& networks)
{
    using enum NetworkConnection;
    return Has(networks, Wifi)     ? Wifi
           : Has(networks, Mobile) ? Mobile
           : networks.empty()      ? None
                                   : networks.front();
}

NetworkConnection ConnectivityTrack::PrimaryNetwork() const
{
    return PrimaryOf(ActiveNetworks);
}
NetworkConnection ConnectivityTrack::LastPrimaryNetwork() const
{
    return PrimaryOf(LastActiveNetworks);
}

bool NetworkUtils::IsValidNetwork(NetworkConnection network)
{
    using enum NetworkConnection;
    return network == Wifi || network == Ethernet || network == Mobile;
}

std::string NetworkUtils::NameOf(const NetworkConnections& networks)
{
    static constexpr const char* Names[]{"bluetooth", "wifi", "ethernet", "mobile", "none", "vpn", "other"};
    const NetworkConnection primary = PrimaryOf(networks);
    const bool usesVpn = IsValidNetwork(primary) && Has(networks, NetworkConnection::VPN);
    return std::string(Names[int(primary)]) + (usesVpn ? "-vpn" : "");
}

void NetworkUtils::Initialize()
{
    if (PlatformServices::Find<INetworkConnectivityMonitor>())
        PollLoop();
    else
        Log::W("There is no INetworkConnectivityMonitor: the device counts as offline, without ads", Tag);
}

Task NetworkUtils::PollLoop()
{
    constexpr float Interval = 10;
    for (;;)
    {
        co_await RefreshConnectivityStatus();
        co_await engine::RealSeconds(Interval);
    }
}

Task NetworkUtils::RefreshConnectivityStatus()
{
    auto monitor = PlatformServices::Find<INetworkConnectivityMonitor>();
    if (!monitor)
        co_return;
    const int poll = ++_lastStartedPoll;
    try
    {
        const NetworkConnections networks =
            co_await engine::RunOnWorker([monitor] { return monitor->GetNetConnectivity(); });
        if (poll > _lastUsedPoll) // a later poll may have been faster
        {
            _lastUsedPoll = poll;
            UpdateConnectivityStatus(networks);
        }
    }
    catch (const std::exception& error)
    {
        Log::D(Format("init error:{0}", error.what()), Tag);
    }
}

void NetworkUtils::UpdateConnectivityStatus(const NetworkConnections& networks)
{
    const ConnectivityTrack before = _track.Get();
    const int today = DateTimeUtils::yyyyMMddUtcNum();
    const bool isNewDay = std::exchange(_lastDay, today) != today;
    if (before.UpdateCount > 0 && !isNewDay && networks == before.ActiveNetworks)
        return;
    const ConnectivityTrack now{networks, before.ActiveNetworks, before.UpdateCount + 1};
    Log::D(Format("_updateConnectivityStatus: Network track ConnectivityTrack{{0} => {1}}",
                  now.LastPrimaryNetwork(), now.PrimaryNetwork()),
           Tag);
    _track.Set(now);
}

} // namespace sdk
