#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <thread>
#include <vector>

namespace engine
{

// A local HTTP server for tests. Handles requests concurrently until it is destroyed.
class WebServer
{
public:
    // `respond` gets the path of a request and returns the whole response: a Page, or any text to test a
    // faulty server. Then the connection is closed. It is called on other threads.
    explicit WebServer(std::function<std::string(const std::string& path)> respond);
    ~WebServer();
    WebServer(const WebServer&) = delete;

    std::string url;                          // "http://127.0.0.1:4711"
    std::atomic<bool> supportsRanges = false; // sends only the part of a Page that a request asks for
    std::atomic<int> requests = 0;

    std::string lastUpload; // the whole latest request that had a body

    static std::string Page(const std::string& body, const std::string& status = "200 OK",
                            const std::string& headers = "");

private:
    void Serve(int connection);

    const std::function<std::string(const std::string&)> _respond;
    const int _socket;
    std::atomic<bool> _isClosing = false;
    std::vector<std::thread> _connections; // each handled by its own thread
    std::thread _thread;                   // accepts them
};

} // namespace engine
