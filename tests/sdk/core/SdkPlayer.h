#pragma once

#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include "sdk/core/device/NetworkUtils.h"
#include <optional>

namespace sdk
{

struct FakeConnectivityMonitor : INetworkConnectivityMonitor
{
    NetworkConnections networks{NetworkConnection::Wifi};
    NetworkConnections GetNetConnectivity() override { return networks; }
};

// Runs the SDK in a test, with its own data folder.
class SdkPlayer
{
public:
    SdkPlayer();
    ~SdkPlayer();

    void Restart(); // ends the program and starts it again with its saved data
    void Wait(float seconds) { _player->Wait(seconds); }
    std::vector<std::string> Errors() { return _player->Errors(); }

    void FetchConfig(const std::string& json); // as remote config

    // The analytics log: one event per line, without timestamps.
    std::string Reports() const;

    const engine::TemporaryFolder folder;

private:
    std::optional<engine::Player> _player;
};

} // namespace sdk
