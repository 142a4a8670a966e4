/*
 * Opens a WebSocket to a tool and turns it into a JsonRpcPeer that carries requests both ways.
 * ConnectAsync waits on the bare transport first, then moves it into the peer and starts
 * RemoveWhenClosed, which waits in the background for that peer to end. SendMethod works only in
 * between, while _peer is set.
 */
#include "sdk/debug/rpc/WebsocketClientService.h"

#include "engine/values/Format.h"
#include "sdk/debug/rpc/WebSocket.h"

namespace sdk
{

using engine::Future;
using engine::Ref;
using engine::Task;

Future<bool> WebsocketClientService::ConnectAsync(std::string url, float timeout)
{
    if (connectionStatusStream.Get())
        co_return true;
    auto transport = std::make_unique<WebSocketTransport>(url, std::map<std::string, std::string>(), timeout);
    Future<bool> opened;
    transport->OnOpen.Connect(this, [opened] { opened(true); });
    transport->OnError.Connect(this, [this](const std::string& error) { logStream("Error: " + error); });
    transport->OnClosed.Connect(this, [this, opened](int code, const std::string& reason) {
        logStream(engine::Format("Closed: {0} {1}", code, reason));
        opened(false);
    });
    // Any gives the index of whichever finished first: 0 for opened, 1 for the clock. A failed
    // connection also completes opened, with false, so it needn't wait for the timeout.
    const bool isLate = co_await engine::Any(opened, engine::RealSeconds(timeout)) == 1;
    if (isLate)
        logStream("Connect timeout");
    if (isLate || !*opened.Result())
    {
        connectionStatusStream.Set(bool(_peer)); // another connection may have been opened meanwhile
        co_return false;
    }
    const std::string& remote = transport->RemoteAddress();
    _remoteAddress = remote.substr(0, remote.rfind(':'));
    _localAddress = transport->LocalAddress();
    _peer = std::make_unique<JsonRpcPeer>(std::move(transport), StrictJsonRpc);
    RegisterMethods.AttachPeer(*_peer);
    logStream("Connected");
    connectionStatusStream.Set(true);
    RemoveWhenClosed(*_peer);
    co_return true;
}

Task WebsocketClientService::RemoveWhenClosed(Ref<JsonRpcPeer> peer)
{
    co_await peer->Done;
    co_await engine::NextFrame(); // the peer is still running its Close
    if (!peer)
        co_return; // a later connection has replaced it
    _peer = nullptr;
    connectionStatusStream.Set(false);
}

Future<KivoMap> WebsocketClientService::SendMethod(std::string methodName, KivoMap data, float timeout)
{
    if (!_peer)
        throw std::runtime_error("Not connected to server");
    logStream("Send request: " + methodName);
    co_return NormalizeResult(co_await _peer->SendRequest(methodName, data, timeout));
}

} // namespace sdk
