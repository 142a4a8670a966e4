#pragma once

#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include "sdk/core/values/KivoValue.h"

// Remote debugging: lets a desktop tool inspect and control the running game, in debug mode only:
//     ./play --kivo_debug=true --kivo_ws_client_ip_port=192.168.0.7:9000
// The game connects to the tool, starts its own WebSocket server and sends the tool its address. The server
// stops when that connection closes. Without these options no thread is started and no port is opened.
namespace sdk
{

class ClientWebsocketManager : public engine::Service
{
public:
    static ClientWebsocketManager& Instance() { return engine::The<ClientWebsocketManager>(); }

    engine::Task Initialize(); // call it once, after the SDK has started

private:
    engine::Task ConnectToPc(std::string host, std::string port);
};

// The game's WebSocket server for tools. Outside debug mode, starting and sending do nothing but log a line.
class ServerWebsocketManager : public engine::Service
{
public:
    static ServerWebsocketManager& Instance() { return engine::The<ServerWebsocketManager>(); }
    ServerWebsocketManager();

    void StartServer();
    void StopServer();
    void SendBaseInfo();                      // app name, SDK version and available actions
    void SendLog(const std::string& message); // sends a log line to all tools

private:
    void SaveServerConfig();
};

} // namespace sdk
