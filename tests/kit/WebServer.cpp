/*
 * Serves HTTP on a free local port. One thread accepts connections and starts another thread for
 * each; that one reads a request, asks `_respond` for the response, optionally cuts it to the
 * requested range, sends it and closes the connection. The destructor stops accepting first and
 * then waits for the threads still at work.
 */
#include "kit/WebServer.h"

#include <arpa/inet.h>
#include <cstdlib>
#include <unistd.h>

namespace engine
{

WebServer::WebServer(std::function<std::string(const std::string&)> respond)
    : _respond(std::move(respond)), _socket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    auto* generic = reinterpret_cast<sockaddr*>(&address);
    // The port in `address` is 0, so the system picks a free one. getsockname() then reads it back
    // for `url`.
    bind(_socket, generic, size);
    listen(_socket, 64);
    getsockname(_socket, generic, &size);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    _thread = std::thread([this] {
        for (int connection; (connection = accept(_socket, nullptr, nullptr)) >= 0 && !_isClosing;)
            _connections.emplace_back([this, connection] { Serve(connection); });
    });
}

WebServer::~WebServer()
{
    _isClosing = true;
    // Wakes the accepting thread, which otherwise stays blocked in accept(). The flag is set
    // before, so that its loop ends.
    shutdown(_socket, SHUT_RDWR);
    // Joined first, because this thread adds to `_connections`; after that the loop below can go
    // through the list undisturbed.
    _thread.join();
    for (std::thread& thread : _connections)
        thread.join();
    close(_socket);
}

static size_t LengthOfBody(const std::string& request)
{
    constexpr std::string_view header = "Content-Length: ";
    size_t at = request.find(header);
    return at == request.npos ? 0 : std::strtoul(request.c_str() + at + header.size(), nullptr, 10);
}

// Returns the part of a Page from the byte on that the request asks for: "Range: bytes=4711-".
static std::string PartOf(const std::string& page, const std::string& request)
{
    constexpr std::string_view header = "Range: bytes=";
    const size_t at = request.find(header), body = page.find("\r\n\r\n") + 4, length = LengthOfBody(page);
    if (at == request.npos || !page.starts_with("HTTP/1.1 200"))
        return page;
    // For the body "hello" and "bytes=2-", the response has the length 5 - 2 = 3 and the body
    // "llo".
    const size_t from = std::strtoul(request.c_str() + at + header.size(), nullptr, 10);
    // Also covers an empty body, where even byte 0 is beyond the end.
    if (from >= length)
        return WebServer::Page("", "416 Range Not Satisfiable");
    // std::min keeps substr() from throwing when a page announces more bytes than it contains, as
    // a faulty server does.
    return "HTTP/1.1 206 Partial Content\r\nConnection: close\r\nContent-Length: " +
           std::to_string(length - from) + "\r\n\r\n" + page.substr(std::min(page.size(), body + from));
}

static bool IsComplete(const std::string& request)
{
    const size_t head = request.find("\r\n\r\n");
    // The 4 is the length of the empty line that ends the headers. Without a Content-Length the
    // request ends there.
    return head != request.npos && request.size() >= head + 4 + LengthOfBody(request);
}

// Returns an incomplete request if the client closes the connection or stops sending.
static std::string ReceiveRequest(int connection)
{
    // Limits each wait for data to 10 s, so that a silent client can't block the destructor
    // forever.
    timeval timeout{.tv_sec = 10};
    setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &timeout, sizeof timeout);
    std::string request;
    char part[4096];
    for (ssize_t size; !IsComplete(request) && (size = recv(connection, part, sizeof part, 0)) > 0;)
        request.append(part, size_t(size));
    return request;
}

// Stops if the client closes the connection.
static void Send(int connection, std::string_view response)
{
    for (ssize_t size; !response.empty(); response.remove_prefix(size_t(size)))
        if ((size = send(connection, response.data(), response.size(), MSG_NOSIGNAL)) <= 0)
            return;
}

void WebServer::Serve(int connection)
{
    if (const std::string request = ReceiveRequest(connection); IsComplete(request))
    {
        ++requests;
        if (LengthOfBody(request) > 0)
            lastUpload = request;
        // The path lies between the first two spaces: "GET /a HTTP/1.1" gives "/a".
        const size_t path = request.find(' ') + 1;
        const std::string page = _respond(request.substr(path, request.find(' ', path) - path));
        Send(connection, supportsRanges ? PartOf(page, request) : page);
    }
    close(connection);
}

std::string WebServer::Page(const std::string& body, const std::string& status, const std::string& headers)
{
    return "HTTP/1.1 " + status + "\r\nConnection: close\r\n" + headers +
           "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

} // namespace engine
