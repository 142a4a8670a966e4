/*
 * Runs the server side of the JSON-RPC link: finds a port, keeps one JsonRpcPeer per connected
 * tool and broadcasts requests to them. A new transport goes through AddClient, which stores its
 * peer and starts a RemoveWhenClosed task that takes it out again when it closes. _peers owns the
 * peers, while connectedClientsStream publishes matching entries whose Peer turns null once its
 * peer is destroyed. The code relies on that null to notice a Stop that happened in the meantime.
 */
#include "sdk/debug/rpc/WebsocketServerService.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "sdk/debug/rpc/WebsocketClientService.h"
#include <algorithm>
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>

namespace sdk
{

using engine::Format;
using engine::Future;
using engine::Task;

// ---------------------------------------------------------------- start and end

bool WebsocketServerService::StartServer(std::optional<int> preferredPort, int startPort, int portRange,
                                         const std::string& path)
{
    if (_server)
        return false;
    // A missing or negative preferredPort means scanning.
    const bool scans = preferredPort.value_or(-1) < 0;
    const int first = scans ? startPort : *preferredPort;
    // `last` is exclusive. The defaults try 8080 to 8179, while a preferred port 9000 gives 9000
    // to 9001, a single try. The cap keeps 65535 as the highest port tried.
    const int last = std::min(scans ? startPort + portRange : first + 1, 65536);
    for (int port = first; port < last && !_server; ++port)
        try
        {
            _server = std::make_unique<WebSocketServer>(
                port, path, AllowedAddresses,
                [this](std::unique_ptr<WebSocketTransport> transport) { AddClient(std::move(transport)); });
        }
        catch (const std::exception&) // the port is in use
        {
        }
    if (!_server)
    {
        logStream("No available port found");
        return false;
    }
    logStream(Format("WebSocket server started on {0} {1}", Port(), path));
    isRunningStream.Set(true);
    return true;
}

void WebsocketServerService::Stop()
{
    if (!_server)
        return;
    _server = nullptr;
    // Makes the Peer of every entry null, so that waiting RemoveWhenClosed tasks return without
    // reporting the same disconnection a second time.
    _peers.clear();
    // A copy, as the published list is emptied before the listeners are told.
    const std::vector<ClientInfo> clients = connectedClientsStream.Get();
    connectedClientsStream.Set({});
    for (const ClientInfo& client : clients)
        OnClientDisconnected(client);
    isRunningStream.Set(bool(_server)); // a listener may have started it again
}

int WebsocketServerService::Port() const
{
    return _server ? _server->Port() : 0;
}

// The first IPv4 address of this machine by which others can reach it; "127.0.0.1" if there is none.
static std::string FirstAddress()
{
    ifaddrs* first = nullptr;
    getifaddrs(&first); // leaves nullptr if it fails
    // Frees the whole list on either return.
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> all(first, freeifaddrs);
    // An interface without an address has a null ifa_addr.
    for (const ifaddrs* one = first; one; one = one->ifa_next)
        if (one->ifa_addr && one->ifa_addr->sa_family == AF_INET && !(one->ifa_flags & IFF_LOOPBACK))
            return inet_ntoa(reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr);
    return "127.0.0.1";
}

std::string WebsocketServerService::LocalIP() const
{
    // Prefers the address over which a tool was last reached, since a machine with several
    // networks may have others that the tool can't see.
    const std::string& known = WebsocketClientService::Instance().LocalAddress();
    return known.empty() ? FirstAddress() : known;
}

// ---------------------------------------------------------------- clients

void WebsocketServerService::AddClient(std::unique_ptr<WebSocketTransport> transport)
{
    // Read before the transport is moved away. The port in it tells apart two tools on the same
    // machine.
    const std::string id = transport->RemoteAddress();
    auto peer = std::make_unique<JsonRpcPeer>(std::move(transport), StrictJsonRpc);
    ClientInfo client{id, *peer, engine::Clock::UnixMs()};
    logStream("Register methods for client: " + id);
    RegisterMethods.AttachPeer(*peer);
    _peers.push_back(std::move(peer));
    // Has to start before the list is published: a listener may stop the server, and the task
    // begins by dereferencing client.Peer.
    RemoveWhenClosed(client);
    std::vector<ClientInfo> clients = connectedClientsStream.Get();
    clients.push_back(client);
    connectedClientsStream.Set(std::move(clients));
    if (client.Peer) // otherwise a listener has stopped the server
        OnClientConnected(client);
}

Task WebsocketServerService::RemoveWhenClosed(ClientInfo client)
{
    co_await client.Peer->Done;
    co_await engine::NextFrame(); // the peer is still running its Close
    if (!client.Peer)
        co_return; // the server was stopped
    // Destroys the peer, so listeners of OnClientDisconnected get a ClientInfo with a null Peer
    // and can use only its id and time.
    std::erase_if(_peers, [&](const auto& peer) { return engine::Ref(*peer) == client.Peer; });
    std::vector<ClientInfo> clients = connectedClientsStream.Get();
    std::erase_if(clients, [&](const ClientInfo& other) { return other.ClientId == client.ClientId; });
    connectedClientsStream.Set(std::move(clients));
    OnClientDisconnected(client);
}

// Turns a failure into an ordinary answer, so that one tool that times out doesn't cost the caller
// the answers of the others.
static Future<KivoValue> Send(ClientInfo client, std::string method, KivoMap data)
{
    KivoMap answer;
    try
    {
        answer = NormalizeResult(co_await client.Peer->SendRequest(method, data));
    }
    catch (const std::exception& error)
    {
        answer = {{"error", error.what()}};
    }
    answer.Set("clientId", client.ClientId);
    co_return answer;
}

Future<KivoList> WebsocketServerService::SendToAllClients(std::string methodName, KivoMap data)
{
    if (!_server)
        throw std::runtime_error("Server not running");
    std::vector<Future<KivoValue>> answers;
    // All requests are started before the first is awaited, so the timeouts run side by side:
    // three silent tools take about 10 s, not 30.
    for (const ClientInfo& client : connectedClientsStream.Get())
        answers.push_back(Send(client, methodName, data));
    if (answers.empty())
        logStream("No connected clients");
    KivoList all;
    for (const auto& answer : answers)
        all.push_back(co_await answer);
    co_return all;
}

} // namespace sdk
