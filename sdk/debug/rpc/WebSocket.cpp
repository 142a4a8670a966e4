#include "sdk/debug/rpc/WebSocket.h"

#include "engine/tasks/Finally.h"
#include "engine/tasks/Threads.h"
#include "sdk/core/log/Log.h"
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/use_future.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>
#include <fcntl.h>
#include <future>
#include <thread>

namespace sdk
{

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using boost::system::error_code;
using engine::Ref;
using tcp = asio::ip::tcp;
using namespace std::chrono_literals;

static constexpr auto Tag = "WebSocket";

// ---------------------------------------------------------------- network thread

// The network thread, which runs from the first connection to the end of the program. Only objects of the
// main thread own it, so it never joins itself.
struct WebSocketTransport::Thread
{
    asio::io_context context{1};
    asio::executor_work_guard<asio::io_context::executor_type> work{context.get_executor()};
    std::future<void> running = std::async(std::launch::async, [this] { Run(); });

    static std::shared_ptr<Thread> Shared()
    {
        struct Keeper
        {
            std::shared_ptr<Thread> thread = std::make_shared<Thread>();
        };
        return engine::The<Keeper>().thread;
    }

    // Gives open connections 200 ms for their closing handshakes.
    ~Thread()
    {
        work.reset();
        if (running.wait_for(200ms) != std::future_status::ready)
            context.stop();
        running.wait();
    }

    void Run()
    {
        for (;;)
            try
            {
                context.run();
                return;
            }
            catch (const std::exception& error)
            {
                Log::E("a connection failed", Tag, &error);
            }
    }
};

// Sets the close-on-exec flag: programs that the game starts, like a browser, must not inherit its sockets.
template <class Socket> static void SetCloseOnExec(Socket& socket)
{
    fcntl(socket.native_handle(), F_SETFD, FD_CLOEXEC);
}

// ---------------------------------------------------------------- connection

// The part of a WebSocketTransport that belongs to the network thread.
struct WebSocketTransport::Session : std::enable_shared_from_this<Session>
{
    static constexpr int MaxUnhandledMessages = 64;
    static constexpr size_t MaxUnhandledBytes = 64 * 1024;

    explicit Session(tcp::socket socket) : stream(std::move(socket)), resolver(stream.get_executor()) {}

    websocket::stream<beast::tcp_stream, false> stream; // false: no compression
    Ref<WebSocketTransport> owner;                      // only for the main thread
    std::function<void()> onOpened;
    std::string remote, local;
    std::shared_ptr<void> slot;             // counts towards the server's MaxClients
    std::chrono::milliseconds timeout = 5s; // for connecting, and for each handshake

    // Returns a completion handler that calls a member function and keeps the session alive until then.
    template <class Handler> auto Then(Handler handle)
    {
        return beast::bind_front_handler(handle, shared_from_this());
    }
    template <class Action> void PostToOwner(Action action)
    {
        engine::PostToMain([owner = owner, action = std::move(action)] {
            if (owner)
                action(*owner);
        });
    }

    // ---- Connecting

    void Connect(const std::string& host, const std::string& port)
    {
        stream.set_option(
            websocket::stream_base::decorator([headers = headers](websocket::request_type& request) {
                for (const auto& [name, value] : headers)
                    request.set(name, value);
            }));
        resolver.async_resolve(tcp::v4(), host, port, Then(&Session::OnResolved));
    }
    void OnResolved(error_code error, tcp::resolver::results_type endpoints)
    {
        if (closeReason) // closed meanwhile: async_connect would open the socket again
            error = asio::error::operation_aborted;
        if (error)
            return End(error);
        Socket().expires_after(timeout);
        Socket().async_connect(endpoints, Then(&Session::OnConnected));
    }
    void OnConnected(error_code error, const tcp::endpoint&)
    {
        if (error)
            return End(error);
        Prepare();
        stream.async_handshake(address, target, Then(&Session::OnHandshakeDone));
    }
    void Accept(const http::request<http::string_body>& request)
    {
        buffer.clear();
        Prepare();
        stream.async_accept(request, Then(&Session::OnHandshakeDone));
    }

    beast::tcp_stream& Socket() { return beast::get_lowest_layer(stream); }

    void Prepare()
    {
        SetCloseOnExec(Socket().socket());
        error_code ignored;
        Socket().socket().set_option(tcp::no_delay(true), ignored); // send short messages at once
        Socket().expires_never(); // the WebSocket stream has its own timeouts
        stream.set_option(websocket::stream_base::timeout{timeout, 30s, true});
        stream.read_message_max(MaxMessageBytes);
    }

    void OnHandshakeDone(error_code error)
    {
        if (error)
            return End(error);
        const tcp::endpoint from = Socket().socket().remote_endpoint(error);
        remote = from.address().to_string() + ":" + std::to_string(from.port());
        local = Socket().socket().local_endpoint(error).address().to_string();
        std::exchange(onOpened, {})();
    }

    // ---- Reading

    // Reads the next message, unless a read is pending or too many messages are unhandled.
    void Read()
    {
        if (isReading || unhandledMessages >= MaxUnhandledMessages || unhandledBytes >= MaxUnhandledBytes)
            return;
        isReading = true;
        stream.async_read(buffer, Then(&Session::OnRead));
    }
    void OnRead(error_code error, size_t size)
    {
        if (error)
            return End(error);
        isReading = false;
        std::string message = beast::buffers_to_string(buffer.data());
        buffer.consume(size);
        ++unhandledMessages, unhandledBytes += size;
        PostToOwner([message = std::move(message), isText = stream.got_text()](WebSocketTransport& owner) {
            const auto token = std::make_shared<engine::Finally>(
                [weak = owner._session->weak_from_this(), size = message.size()] {
                    if (auto session = weak.lock())
                        asio::post(session->stream.get_executor(), [=] { session->OnMessageHandled(size); });
                });
            if (isText)
                owner.OnTextMessage(message, token);
            else
                owner.OnBinaryMessage(KivoBytes(message.begin(), message.end()));
        });
        Read();
    }
    void OnMessageHandled(size_t size)
    {
        --unhandledMessages, unhandledBytes -= size;
        Read();
    }

    // ---- Writing

    void Send(std::string message)
    {
        sendQueueBytes += message.size();
        sendQueue.push_back(std::move(message));
        if (sendQueueBytes > MaxUnsentBytes)
            Socket().close(); // its pending operations fail, which calls End
        else if (sendQueue.size() == 1)
            Write();
    }
    void Write()
    {
        stream.text(true);
        stream.async_write(asio::buffer(sendQueue.front()), Then(&Session::OnWritten));
    }
    void OnWritten(error_code error, size_t)
    {
        if (error)
            return End(error);
        sendQueueBytes -= sendQueue.front().size();
        sendQueue.pop_front();
        if (!sendQueue.empty())
            Write();
        else if (closeReason)
            CloseWhenSent(*closeReason);
    }

    // ---- Closing

    void CloseWhenSent(websocket::close_reason reason)
    {
        closeReason = reason;
        if (sendQueue.empty() && stream.is_open())
            stream.async_close(reason, [self = shared_from_this()](error_code) {});
        else if (!stream.is_open())
            Socket().close();
    }
    void End(error_code error)
    {
        if (std::exchange(hasEnded, true))
            return;
        const bool wasClosed = error == websocket::error::closed;
        const int code = wasClosed ? stream.reason().code : int(websocket::close_code::abnormal);
        std::string reason = wasClosed ? std::string(stream.reason().reason.c_str()) : error.message();
        Socket().close();
        slot = nullptr;
        PostToOwner([=](WebSocketTransport& owner) {
            const Ref<WebSocketTransport> still = owner;
            owner._isOpen = false;
            if (!wasClosed)
                owner.OnError(reason);
            if (still)
                owner.OnClosed(code, reason);
        });
    }

    tcp::resolver resolver;
    std::map<std::string, std::string> headers;
    std::string address, target; // of the server, as "host:port" and path
    beast::flat_buffer buffer;
    int unhandledMessages = 0;
    size_t unhandledBytes = 0;
    bool isReading = false;
    std::deque<std::string> sendQueue;
    size_t sendQueueBytes = 0;
    std::optional<websocket::close_reason> closeReason;
    bool hasEnded = false;
};

WebSocketTransport::WebSocketTransport(const std::string& url,
                                       const std::map<std::string, std::string>& headers, float timeout)
{
    constexpr std::string_view Scheme = "ws://";
    if (!url.starts_with(Scheme))
        throw std::invalid_argument("no WebSocket address: " + url);
    std::string address = url.substr(Scheme.size());
    const std::string target =
        address.find('/') == std::string::npos ? "/" : address.substr(address.find('/'));
    address = address.substr(0, address.find('/'));
    const size_t colon = address.rfind(':');
    const std::string host = address.substr(0, colon);
    const std::string port = colon == std::string::npos ? "80" : address.substr(colon + 1);
    if (host.empty() || port.empty())
        throw std::invalid_argument("no WebSocket address: " + url);

    std::shared_ptr<Thread> thread = Thread::Shared();
    auto session = std::make_shared<Session>(tcp::socket(thread->context));
    session->headers = headers;
    session->timeout = std::chrono::milliseconds(int(std::min(timeout, 1e6f) * 1000)); // fits into int
    session->address = address;
    session->target = target;
    session->onOpened = [session = session.get()] {
        session->PostToOwner([](WebSocketTransport& owner) {
            owner._isOpen = true;
            owner.OnOpen();
        });
        session->Read();
    };
    Attach(std::move(thread), session);
    asio::post(session->stream.get_executor(), [=] { session->Connect(host, port); });
}

void WebSocketTransport::Attach(std::shared_ptr<Thread> thread, std::shared_ptr<Session> session)
{
    _thread = std::move(thread);
    _session = std::move(session);
    _session->owner = this;
}

const std::string& WebSocketTransport::RemoteAddress() const
{
    return _session->remote;
}

const std::string& WebSocketTransport::LocalAddress() const
{
    return _session->local;
}

WebSocketTransport::~WebSocketTransport()
{
    Close(websocket::close_code::going_away);
}

void WebSocketTransport::SendText(std::string message)
{
    if (_isOpen)
        asio::post(_session->stream.get_executor(),
                   [session = _session, message = std::move(message)]() mutable {
                       session->Send(std::move(message));
                   });
}

void WebSocketTransport::Close(int code, const std::string& reason)
{
    websocket::close_reason closeReason(websocket::close_code(code), reason.substr(0, 120));
    asio::post(_session->stream.get_executor(),
               [session = _session, closeReason] { session->CloseWhenSent(closeReason); });
}

// ---------------------------------------------------------------- server

// The part of a WebSocketServer that belongs to the network thread.
struct WebSocketServer::Listener : std::enable_shared_from_this<Listener>
{
    using Session = WebSocketTransport::Session;
    using Request = http::request<http::string_body>;

    Listener(asio::io_context& context, int port)
        : acceptor(context, tcp::endpoint(tcp::v4(), static_cast<unsigned short>(port)))
    {
        SetCloseOnExec(acceptor);
    }

    tcp::acceptor acceptor;
    Ref<WebSocketServer> owner; // only for the main thread
    std::string path;
    std::set<std::string> allowedAddresses;
    std::shared_ptr<char> slots = std::make_shared<char>(); // use_count() is the number of sessions + 1
    std::set<std::shared_ptr<Session>> pending;             // sessions not yet passed to the main thread

    void Accept()
    {
        acceptor.async_accept([self = shared_from_this()](error_code error, tcp::socket socket) {
            if (!self->acceptor.is_open())
                return;
            if (error)
                return Log::E("The server stopped accepting connections: " + error.message(), Tag);
            self->OnAccepted(std::move(socket));
            self->Accept();
        });
    }

    // Checks a new connection and reads its HTTP request. The socket of a rejected client closes on return.
    void OnAccepted(tcp::socket socket)
    {
        error_code error;
        const std::string from = socket.remote_endpoint(error).address().to_string();
        const std::string reached = socket.local_endpoint(error).address().to_string();
        if (error || !WebSocketServer::IsAllowed(from, reached, allowedAddresses))
            return Log::W("refused " + from, Tag);
        if (slots.use_count() > MaxClients)
            return Log::W("refused " + from + ": too many clients", Tag);
        auto session = std::make_shared<Session>(std::move(socket));
        session->slot = slots;
        session->Socket().expires_after(session->timeout);
        auto parser = std::make_shared<http::request_parser<http::string_body>>();
        parser->header_limit(8 * 1024);
        parser->body_limit(0);
        http::async_read(session->Socket(), session->buffer, *parser,
                         [self = shared_from_this(), session, parser](error_code error, size_t) {
                             if (!error)
                                 self->OnUpgradeRequest(session, parser->release());
                         });
    }

    void OnUpgradeRequest(const std::shared_ptr<Session>& session, const Request& request)
    {
        if (!websocket::is_upgrade(request) || request.target() != path)
            return;
        if (request.count(http::field::origin))
            return Log::W("refused a web page: " + std::string(request[http::field::origin]), Tag);
        session->onOpened = [self = shared_from_this(), session = session.get()] {
            self->pending.insert(session->shared_from_this());
            engine::PostToMain([owner = self->owner, session = session->weak_from_this()] {
                if (owner)
                    owner->_listener->PassToOwner(session.lock());
            });
        };
        session->Accept(request);
    }

    // Called on the main thread.
    void PassToOwner(const std::shared_ptr<Session>& session)
    {
        std::unique_ptr<WebSocketTransport> transport(new WebSocketTransport);
        transport->Attach(owner->_thread, session);
        transport->_isOpen = true;
        asio::post(acceptor.get_executor(), [self = shared_from_this(), session] {
            self->pending.erase(session);
            session->Read();
        });
        std::function(owner->_connected)(std::move(transport)); // a copy: the call may delete the server
    }
};

bool WebSocketServer::IsAllowed(const std::string& from, const std::string& reached,
                                const std::set<std::string>& allowedAddresses)
{
    const bool isThisMachine = from.starts_with("127.") || from == reached;
    return isThisMachine || allowedAddresses.contains(from);
}

WebSocketServer::WebSocketServer(int port, const std::string& path, std::set<std::string> allowedAddresses,
                                 std::function<void(std::unique_ptr<WebSocketTransport>)> connected)
    : _thread(WebSocketTransport::Thread::Shared()),
      _listener(std::make_shared<Listener>(_thread->context, port)), _connected(std::move(connected))
{
    _port = _listener->acceptor.local_endpoint().port();
    _listener->owner = this;
    _listener->path = path;
    _listener->allowedAddresses = std::move(allowedAddresses);
    asio::post(_thread->context, [listener = _listener] { listener->Accept(); });
}

// Waits until the port is closed, so that the next server can use it.
WebSocketServer::~WebSocketServer()
{
    auto close = [listener = _listener] {
        listener->acceptor.close();
        listener->pending.clear();
    };
    asio::post(_thread->context, asio::use_future(close)).wait();
}

} // namespace sdk
