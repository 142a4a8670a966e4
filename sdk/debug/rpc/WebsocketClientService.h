#pragma once

#include "engine/tasks/Value.h"
#include "sdk/debug/rpc/MethodRegistry.h"

namespace sdk
{

// The JSON-RPC connection that the game opens to a desktop tool. Both ends can send requests.
class WebsocketClientService : public engine::Service
{
public:
    static WebsocketClientService& Instance() { return engine::The<WebsocketClientService>(); }

    engine::Signal<const std::string&> logStream;
    MethodRegistry RegisterMethods{"Client", logStream}; // that the tool can call; none so far

    // Connects to "ws://host:port". Returns false if that fails or takes longer than `timeout` seconds, and
    // true if already connected. Throws std::invalid_argument for any other URL.
    engine::Future<bool> ConnectAsync(std::string url, float timeout = 5);

    engine::Value<bool> connectionStatusStream;                         // whether a tool is connected
    const std::string& RemoteAddress() const { return _remoteAddress; } // IP of the tool: "192.168.0.7"
    const std::string& LocalAddress() const { return _localAddress; }   // IP of this machine on that network
    bool StrictJsonRpc = true;

    // Returns the result as a map, see NormalizeResult. Throws like JsonRpcPeer::SendRequest, and
    // std::runtime_error if not connected.
    engine::Future<KivoMap> SendMethod(std::string methodName, KivoMap data, float timeout = 10);

private:
    engine::Task RemoveWhenClosed(engine::Ref<JsonRpcPeer> peer);

    std::unique_ptr<JsonRpcPeer> _peer;
    std::string _remoteAddress, _localAddress;
};

} // namespace sdk
