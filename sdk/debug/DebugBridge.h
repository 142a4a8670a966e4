#pragma once

#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include "sdk/core/values/KivoValue.h"

// Remote debugging: lets a desktop tool inspect and control the running game, in debug mode only:
//     ./play --kivo_debug=true --kivo_ws_client_ip_port=192.168.0.7:9000
// The game connects to the tool, starts its own WebSocket server and sends the tool its address. The server
// accepts programs on the tool's computer and on this one, but no web pages. It stops when the
// connection to the tool closes. Without an address no thread is started and no port is opened.
//
// Layers: these two managers decide when to connect and what to send. WebsocketClientService and
// WebsocketServerService are the JSON-RPC client and server, with a JsonRpcPeer for each connection.
// WebSocketTransport and WebSocketServer (rpc/WebSocket.h) do the network I/O.
namespace sdk
{

class ClientWebsocketManager : public engine::Service
{
public:
    static ClientWebsocketManager& Instance() { return engine::The<ClientWebsocketManager>(); }

    engine::Task Initialize(); // called at the SDK's start, if the app has called RegisterDebugTools

private:
    engine::Task ConnectToPc(std::string host, std::string port);
};

// The game's WebSocket server for tools. Outside debug mode, starting and sending do nothing.
class ServerWebsocketManager : public engine::Service
{
public:
    static ServerWebsocketManager& Instance() { return engine::The<ServerWebsocketManager>(); }
    ServerWebsocketManager();

    void StartServer();
    void StopServer();
    void SendBaseInfo();                      // to all tools: app name, SDK version and available actions
    void SendLog(const std::string& message); // to all tools: a log line; on any thread

private:
    void SaveServerConfig();
};

} // namespace sdk
