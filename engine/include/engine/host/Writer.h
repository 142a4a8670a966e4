#pragma once

#include <atomic>
#include <future>
#include <mutex>
#include <optional>
#include <string>

namespace engine
{

// Writes a file while a player looks on: on a thread of its own, since a disk takes longer than a frame has. Of
// several contents that wait only the last is written. Without a window all is written at once.
class Writer
{
public:
    ~Writer() { Finish(); }

    void Write(std::string file, std::string content);
    void Finish();                             // waits until nothing is left
    bool HasFailed() const { return _failed; } // the last time, which was logged

private:
    struct Work
    {
        std::string file, content;
    };

    void Run();
    std::optional<Work> Next();

    std::mutex _mutex;
    std::optional<Work> _next;
    bool _runs = false;
    std::atomic<bool> _failed = false;
    std::future<void> _running;
};

} // namespace engine
