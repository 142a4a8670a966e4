#pragma once

#include "engine/core/Service.h"
#include <future>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace engine
{

// Writes files on a thread of its own while the game runs in a window, since a disk takes longer than a
// frame. They are written in the order of the calls, so a file that refers to another never comes first. Of
// several contents in a row for one file only the last is written. Without a window, Write writes at once.
class Writer
{
public:
    static Writer& Instance() { return The<Writer>(); }
    ~Writer() { Finish(); }

    void Write(std::string file, std::string content);
    void Finish();                           // waits until all is written
    bool HasFailed(const std::string& file); // at the last attempt, which was logged

private:
    struct Work
    {
        std::string file, content;
    };

    void Run();
    std::optional<Work> Next();

    std::mutex _mutex;
    std::vector<Work> _waiting;
    std::set<std::string> _failed;
    bool _runs = false;
    std::future<void> _running;
};

} // namespace engine
