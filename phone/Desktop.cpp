/*
 * Asks the operating system for the network connections and device details that the SDK wants. The
 * network query reduces the machine's interfaces to a list of kinds, judged by name. The device
 * query starts from the engine's info and overwrites only what the system could tell.
 */
#include "phone/Desktop.h"

#include <algorithm>
#include <filesystem>
#include <ifaddrs.h>
#include <memory>
#include <net/if.h>
#include <sys/utsname.h>

namespace phone
{

using namespace sdk;

// For example, wlp3s0 is Wifi, wwan0 is Mobile and wg0 is VPN; a name with no known prefix, like
// enp2s0, counts as Ethernet.
static NetworkConnection KindOf(const std::string& name)
{
    using enum NetworkConnection;
    return name.starts_with("wl")                              ? Wifi
           : name.starts_with("ww")                            ? Mobile
           : name.starts_with("tun") || name.starts_with("wg") ? VPN
                                                               : Ethernet;
}

NetworkConnections DesktopConnectivityMonitor::GetNetConnectivity()
{
    if (_isAlwaysOnline)
        return {NetworkConnection::Wifi};
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0)
        return {};
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> all(first, freeifaddrs);
    NetworkConnections networks;
    for (const ifaddrs* one = first; one; one = one->ifa_next)
    {
        // An interface is listed once per address, so one with both IPv4 and IPv6 comes up twice;
        // the count below keeps each kind single.
        const bool hasAddress =
            one->ifa_addr && (one->ifa_addr->sa_family == AF_INET || one->ifa_addr->sa_family == AF_INET6);
        const bool isUp = (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK);
        const NetworkConnection kind = KindOf(one->ifa_name);
        if (hasAddress && isUp && !std::ranges::count(networks, kind))
            networks.push_back(kind);
    }
    return networks;
}

// The system's IANA time zone, like "Europe/Berlin"; empty if unknown.
static std::string TimeZone()
{
    const std::string mark = "zoneinfo/";
    std::error_code error;
    // On failure this overload gives an empty path instead of throwing, so the mark isn't found
    // and the result is empty.
    const std::string file = std::filesystem::canonical("/etc/localtime", error).string();
    const size_t at = file.find(mark);
    return at == file.npos ? "" : file.substr(at + mark.size());
}

KivoDeviceInfo DesktopDeviceAgent::GetDeviceInfo()
{
    KivoDeviceInfo info = PlatformUtils::EngineInfo();
    if (std::string zone = TimeZone(); !zone.empty())
        info.TimeZone = zone;
    utsname system{};
    if (uname(&system) == 0)
        info.OSVersion = system.release;
    info.DeviceType = "desktop";
    return info;
}

} // namespace phone
