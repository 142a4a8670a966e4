#pragma once

#include "engine/core/Value.h"
#include "sdk/debug/rpc/MethodRegistry.h"

namespace sdk
{

// The game's own connection to the desktop tool. It can ask the tool, and the tool can ask back.
class WebsocketClientService : public engine::Service
{
public:
    static WebsocketClientService& Instance() { return engine::The<WebsocketClientService>(); }

    engine::Signal<const std::string&> logStream;
    MethodRegistry RegisterMethods{"Client", logStream}; // this game has none

    // "ws://host:port". False when nobody answers in time; true at once while it is connected. Throws for
    // what is no such address.
    engine::Later<bool> ConnectAsync(std::string url, float timeout = 5);

    engine::Value<bool> connectionStatusStream;                         // also `OnConnectionChanged`
    const std::string& RemoteAddress() const { return _remoteAddress; } // of the latest tool: "192.168.0.7"
    const std::string& LocalAddress() const { return _localAddress; }   // by which it knows this machine
    bool StrictJsonRpc = true;

    // Throws as JsonRpcPeer does, and when there is no connection.
    engine::Later<KivoValue> SendMethod(std::string methodName, KivoMap data, float timeout = 10);

private:
    engine::Task Follow(engine::Ref<JsonRpcPeer> peer);

    std::unique_ptr<JsonRpcPeer> _peer;
    std::string _remoteAddress, _localAddress;
};

} // namespace sdk
