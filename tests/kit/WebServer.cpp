#include "kit/WebServer.h"

#include <arpa/inet.h>
#include <cstdlib>
#include <unistd.h>

namespace engine
{

WebServer::WebServer(std::function<std::string(const std::string&)> answer)
    : _answer(std::move(answer)), _socket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    sockaddr_in place{
        .sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof place;
    auto* address = reinterpret_cast<sockaddr*>(&place);
    bind(_socket, address, size);
    listen(_socket, 64);
    getsockname(_socket, address, &size);
    url = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
    _thread = std::thread([this] {
        for (int line; (line = accept(_socket, nullptr, nullptr)) >= 0 && !_isClosing;)
            _connections.emplace_back([this, line] { Serve(line); });
    });
}

WebServer::~WebServer()
{
    _isClosing = true;
    shutdown(_socket, SHUT_RDWR);
    _thread.join();
    for (std::thread& guest : _connections)
        guest.join();
    close(_socket);
}

static size_t LengthOfBody(const std::string& request)
{
    constexpr std::string_view header = "Content-Length: ";
    size_t at = request.find(header);
    return at == request.npos ? 0 : std::strtoul(request.c_str() + at + header.size(), nullptr, 10);
}

void WebServer::Serve(int connection)
{
    timeval timeout{.tv_sec = 10, .tv_usec = 0};
    setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &timeout, sizeof timeout);
    std::string request;
    auto isWhole = [&] {
        size_t head = request.find("\r\n\r\n");
        return head != request.npos && request.size() >= head + 4 + LengthOfBody(request);
    };
    char part[4096];
    for (ssize_t size; !isWhole() && (size = recv(connection, part, sizeof part, 0)) > 0;)
        request.append(part, size_t(size));
    if (isWhole())
    {
        ++requests;
        if (LengthOfBody(request) > 0)
            lastUpload = request;
        size_t path = request.find(' ') + 1;
        std::string answer = _answer(request.substr(path, request.find(' ', path) - path));
        for (size_t sent = 0; sent < answer.size();)
        {
            ssize_t size = send(connection, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
            if (size <= 0)
                break; // the client has closed the connection
            sent += size_t(size);
        }
    }
    close(connection);
}

std::string WebServer::Page(const std::string& body, const std::string& status, const std::string& headers)
{
    return "HTTP/1.1 " + status + "\r\nConnection: close\r\n" + headers +
           "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

} // namespace engine
