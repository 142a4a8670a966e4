#pragma once

#include <functional>
#include <memory>
#include <openssl/ssl.h>
#include <string>
#include <thread>

namespace sdk
{

// Listens on this machine and deals with so many guests, one after the other.
class TestServer
{
public:
    explicit TestServer(std::function<void(int line)> serve, int guests = 1);
    ~TestServer() { End(); }

    std::string port; // ":4711"

    void End(); // after the last guest, or ten seconds without one

private:
    int _door;
    std::thread _thread;
};

void Say(int line, const std::string& text);
std::string Hear(int line); // the next that comes; empty: the guest has gone

template <class T> using Owned = std::unique_ptr<T, void (*)(T*)>;

// TLS for a line, with a certificate for "localhost" that only the file `authorities` knows.
Owned<SSL_CTX> MakeSafety(const std::string& authorities);

} // namespace sdk
