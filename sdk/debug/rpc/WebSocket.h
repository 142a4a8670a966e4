#pragma once

#include "sdk/debug/rpc/JsonRpcPeer.h"
#include <set>

// WebSockets to the maker's desktop tools, and the only room that knows Boost. One thread serves them all, as
// long as there is any; it hands over whole messages, so everything here is main thread.
//
// A tool that says more than a frame can take is read more slowly: 64 messages or LargestMessage bytes may
// wait for the next frame. One that sends a larger message, or doesn't read what it gets, is cut off.
namespace sdk
{

// One connection, of either end: `WebSocketClientTransport` and the server's `ServerConnectionAdapter`.
class WebSocketTransport : public IJsonRpcTransport
{
public:
    static constexpr size_t LargestMessage = 64 * 1024, MostUnsent = 8 * 1024 * 1024; // bytes

    // Begins to connect to "ws://host:port/path"; OnOpen or OnClosed tells how that went, within 5 s. Throws
    // for any other kind of address.
    explicit WebSocketTransport(const std::string& url,
                                const std::map<std::string, std::string>& headers = {});
    ~WebSocketTransport() override;

    engine::Signal<> OnOpen;
    engine::Signal<const KivoBytes&> OnBinaryMessage;
    engine::Signal<const std::string&> OnError; // before OnClosed

    void SendText(std::string message) override;
    void Close(int code = 1000, const std::string& reason = "");

    // Once it is open.
    const std::string& RemoteAddress() const; // "192.168.0.7:40312"
    const std::string& LocalAddress() const;  // by which the other end knows this machine: "192.168.0.3"

private:
    friend class WebSocketServer;
    struct Session;
    struct Thread;
    WebSocketTransport() = default;
    void Begin(std::shared_ptr<Thread> thread, std::shared_ptr<Session> session);

    std::shared_ptr<Thread> _thread; // ends after the session
    std::shared_ptr<Session> _session;
    bool _isOpen = false;
};

// Waits for tools, on all addresses of this machine.
class WebSocketServer : public engine::Service
{
public:
    static constexpr int MostClients = 8;

    // Port 0 is any free one. Throws when it can't be had.
    //
    // Loopback may always connect, and whoever is in `Welcome`. Web pages never may: they would come from the
    // machine of whoever looks at them.
    WebSocketServer(int port, const std::string& path, std::set<std::string> welcome,
                    std::function<void(std::unique_ptr<WebSocketTransport>)> connected);
    ~WebSocketServer() override;

    int Port() const { return _port; }

private:
    struct Listener;
    std::shared_ptr<WebSocketTransport::Thread> _thread;
    std::shared_ptr<Listener> _listener;
    std::function<void(std::unique_ptr<WebSocketTransport>)> _connected;
    int _port = 0;
};

} // namespace sdk
