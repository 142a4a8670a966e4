#pragma once

#include "sdk/debug/rpc/JsonRpcPeer.h"
#include <set>

// WebSocket client and server for the desktop tools, on top of Boost.Beast. The public functions and signals
// are for the main thread; one network thread does the I/O of all connections.
//
// Flow control: while 64 messages or 64 KB are unhandled, nothing more is read. A peer is disconnected if it
// sends a message of more than MaxMessageBytes or leaves more than MaxUnsentBytes unread.
namespace sdk
{

// One WebSocket connection, opened by this end or accepted by a WebSocketServer.
class WebSocketTransport : public IJsonRpcTransport
{
public:
    static constexpr size_t MaxMessageBytes = 8 * 1024 * 1024, MaxUnsentBytes = 8 * 1024 * 1024;

    // Connects to "ws://host:port/path" over IPv4. Raises OnOpen, or OnError and OnClosed if that fails;
    // connecting and the handshake may take `timeout` seconds each. Throws std::invalid_argument for any
    // other URL.
    explicit WebSocketTransport(const std::string& url,
                                const std::map<std::string, std::string>& headers = {}, float timeout = 5);
    ~WebSocketTransport() override;

    engine::Signal<> OnOpen;
    engine::Signal<const KivoBytes&> OnBinaryMessage;
    engine::Signal<const std::string&> OnError; // before OnClosed

    void SendText(std::string message) override;
    void Close(int code = 1000, const std::string& reason = "");

    // Valid while the connection is open.
    const std::string& RemoteAddress() const; // "192.168.0.7:40312"
    const std::string& LocalAddress() const;  // of this machine on that network: "192.168.0.3"

private:
    friend class WebSocketServer;
    struct Session;
    struct Thread;
    WebSocketTransport() = default;
    void Attach(std::shared_ptr<Thread> thread, std::shared_ptr<Session> session);

    std::shared_ptr<Thread> _thread; // must outlive the session
    std::shared_ptr<Session> _session;
    bool _isOpen = false;
};

// Accepts WebSocket connections on all IPv4 addresses of this machine.
class WebSocketServer : public engine::Service
{
public:
    static constexpr int MaxClients = 8;

    // Port 0 selects any free port. Throws if the port is in use.
    //
    // Accepts clients on this machine and those whose IP addresses are in `allowedAddresses`. Rejects
    // requests with an Origin header, as any web page open in a browser on this machine could send them.
    WebSocketServer(int port, const std::string& path, std::set<std::string> allowedAddresses,
                    std::function<void(std::unique_ptr<WebSocketTransport>)> connected);
    ~WebSocketServer() override;

    int Port() const { return _port; }

    // Whether a client may connect from the address `from` to the address `reached` of this machine.
    static bool IsAllowed(const std::string& from, const std::string& reached,
                          const std::set<std::string>& allowedAddresses);

private:
    struct Listener;
    std::shared_ptr<WebSocketTransport::Thread> _thread;
    std::shared_ptr<Listener> _listener;
    std::function<void(std::unique_ptr<WebSocketTransport>)> _connected;
    int _port = 0;
};

} // namespace sdk
