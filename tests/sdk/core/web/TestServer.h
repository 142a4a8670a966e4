#pragma once

#include <functional>
#include <memory>
#include <openssl/ssl.h>
#include <string>
#include <thread>

namespace sdk
{

// A local TCP server that calls `serve` for a number of clients, one after the other.
class TestServer
{
public:
    explicit TestServer(std::function<void(int connection)> serve, int clients = 1);
    ~TestServer() { End(); }

    std::string port; // ":4711"

    void End(); // waits until all clients are served, or for 10 s without one

private:
    int _listener;
    std::thread _thread;
};

bool SendText(int connection, const std::string& text); // false: disconnected

// Returns the next data received. Empty: disconnected or timed out.
std::string Receive(int connection);

template <class T> using Owned = std::unique_ptr<T, void (*)(T*)>;

// Makes a TLS context with a certificate for "localhost", and writes its CA certificate to the file
// `caFile`.
Owned<SSL_CTX> MakeTlsContext(const std::string& caFile);

} // namespace sdk
