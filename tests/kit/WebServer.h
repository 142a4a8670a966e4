#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <thread>
#include <vector>

namespace engine
{

// A web server on this machine. It answers as long as it lives, several requests at once.
class WebServer
{
public:
    // Gets the path that was asked for, as it was sent, and gives all that goes back over the line: a Page, or
    // whatever else a server might say. Then the line is closed. It is called from other threads.
    explicit WebServer(std::function<std::string(const std::string& path)> answer);
    ~WebServer();
    WebServer(const WebServer&) = delete;

    std::string url; // "http://127.0.0.1:4711"
    std::atomic<int> requests = 0;

    std::string heard; // all of the latest request that had a body

    static std::string Page(const std::string& body, const std::string& status = "200 OK",
                            const std::string& headers = "");

private:
    void Serve(int line);

    const std::function<std::string(const std::string&)> _answer;
    const int _door;
    std::atomic<bool> _ends = false;
    std::vector<std::thread> _guests;
    std::thread _thread;
};

} // namespace engine
