#pragma once

#include "engine/core/Value.h"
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

// The game's own server: every tool that connects can call its methods, and hears what it sends. Its streams
// are the engine's: `BehaviorStream` is Value, `EventStream` Signal, `StreamSubscription` Listening.
class WebsocketServerService : public engine::Service
{
public:
    static WebsocketServerService& Instance() { return engine::The<WebsocketServerService>(); }

    engine::Signal<const std::string&> logStream;
    MethodRegistry RegisterMethods{"Server", logStream}; // for all tools, also those that come later

    // False when it runs already, or finds no port. 0 is any free one; none given is the first free one of
    // the range.
    bool StartServer(std::optional<int> preferredPort = {}, int startPort = 8080, int portRange = 100,
                     const std::string& path = "/");
    void Stop();

    std::set<std::string> Welcome; // addresses, besides this machine's own; for the next start
    bool StrictJsonRpc = true;

    std::string LocalIP() const;         // where the tool finds this machine
    int Port() const;                    // 0 while it doesn't run
    engine::Value<bool> isRunningStream; // also `OnRunningChanged`
    engine::Value<std::vector<ClientInfo>> connectedClientsStream;
    engine::Signal<const ClientInfo&> OnClientConnected, OnClientDisconnected;

    // To all tools at once, 10 s each. Gives an answer for each, in the order in which they have connected:
    // its map with "clientId", or {"error": "..", "clientId": ".."}. `SendEvent` and `SendBaseInfo` are
    // "server.getEvent" and "server.baseinfo".
    engine::Later<KivoList> SendToAllClients(std::string methodName, KivoMap data);

private:
    void Serve(std::unique_ptr<WebSocketTransport> transport);
    engine::Task Follow(ClientInfo client);

    std::unique_ptr<WebSocketServer> _server;
    std::vector<std::unique_ptr<JsonRpcPeer>> _peers;
};

} // namespace sdk
