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

// Writes files while a player looks on: on a thread of its own, since a disk takes longer than a frame has.
// They are written in the order in which that was asked for, so that one that tells of another never comes
// before it. Of several contents in a row for one file only the last is written. Without a window all is
// written at once.
class Writer
{
public:
    static Writer& Instance() { return The<Writer>(); }
    ~Writer() { Finish(); }

    void Write(std::string file, std::string content);
    void Finish();                           // waits until nothing is left
    bool HasFailed(const std::string& file); // the last time, which was logged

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
