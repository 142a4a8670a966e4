#pragma once

#include "engine/tasks/Value.h"
#include "sdk/debug/rpc/MethodRegistry.h"
#include "sdk/debug/rpc/WebSocket.h"

namespace sdk
{

// A desktop tool that is connected to the game.
struct ClientInfo
{
    std::string ClientId; // "127.0.0.1:40312"
    engine::Ref<JsonRpcPeer> Peer;
    long long ConnectedAt = 0; // Unix ms
};

// The game's JSON-RPC server for desktop tools. Connected tools can call its methods and receive what it
// sends.
class WebsocketServerService : public engine::Service
{
public:
    static WebsocketServerService& Instance() { return engine::The<WebsocketServerService>(); }

    engine::Signal<const std::string&> logStream;
    MethodRegistry RegisterMethods{"Server", logStream}; // for all tools, including those that connect later

    // Returns false if the server is running already or no port is free. Port 0 selects any free port;
    // without a preferredPort, the first free port from startPort on is used.
    bool StartServer(std::optional<int> preferredPort = {}, int startPort = 8080, int portRange = 100,
                     const std::string& path = "/");
    void Stop();

    std::set<std::string> AllowedAddresses; // IPs that may connect, besides this machine; read by StartServer
    bool StrictJsonRpc = true;

    std::string LocalIP() const; // under which the tool can reach this machine
    int Port() const;            // 0 while the server is stopped
    engine::Value<bool> isRunningStream;
    engine::Value<std::vector<ClientInfo>> connectedClientsStream;
    engine::Signal<const ClientInfo&> OnClientConnected, OnClientDisconnected; // after the list has changed

    // Sends a request to all tools at once, with a timeout of 10 s. Returns their responses in the order in
    // which they connected: each result map with "clientId" added, or {"error": "..", "clientId": ".."}.
    // Throws std::runtime_error if the server isn't running.
    engine::Future<KivoList> SendToAllClients(std::string methodName, KivoMap data);

private:
    void AddClient(std::unique_ptr<WebSocketTransport> transport);
    engine::Task RemoveWhenClosed(ClientInfo client);

    std::unique_ptr<WebSocketServer> _server;
    std::vector<std::unique_ptr<JsonRpcPeer>> _peers;
};

} // namespace sdk
