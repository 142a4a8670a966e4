#pragma once

#include "engine/core/Service.h"
#include "engine/core/Value.h"
#include "sdk/core/values/KivoValue.h"

// A desktop tool looks into the running game and steers it, in debug mode only:
//     ./play --kivo_debug=true --kivo_ws_client_ip_port=192.168.0.7:9000
// The game connects to the tool, starts a server of its own, and tells the tool where that is. The server
// ends with the connection. Without these options there is no thread, no port and no listener.
namespace sdk
{

class ClientWebsocketManager : public engine::Service
{
public:
    static ClientWebsocketManager& Instance() { return engine::The<ClientWebsocketManager>(); }

    engine::Task Initialize(); // once, when the SDK has started

private:
    engine::Task ConnectToPc(std::string host, std::string port);
};

// Each of these does nothing but log a line while the debug mode is off.
class ServerWebsocketManager : public engine::Service
{
public:
    static ServerWebsocketManager& Instance() { return engine::The<ServerWebsocketManager>(); }
    ServerWebsocketManager();

    void StartServer();
    void StopServer();
    void SendBaseInfo();                      // who the game is and what it can be asked for
    void SendLog(const std::string& message); // a line that all tools show

private:
    void SaveServerConfig();
};

} // namespace sdk
