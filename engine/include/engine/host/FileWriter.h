#pragma once

#include "engine/tree/Service.h"
#include <future>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace engine
{

// Writes files on a background thread, since disk access takes longer than a frame. Files are written in the
// order of the calls, so a file never refers to one that is not written yet. Consecutive writes to the same
// file are merged. Without a window, Write blocks until the file is written.
class FileWriter
{
public:
    static FileWriter& Instance() { return The<FileWriter>(); }
    ~FileWriter() { Finish(); }

    void Write(std::string file, std::string content);
    void Finish();                           // blocks until everything is written
    bool HasFailed(const std::string& file); // true if the last write failed; the error is logged

private:
    struct Work
    {
        std::string file, content;
    };

    void Run();
    std::optional<Work> Next();

    std::mutex _mutex;
    std::vector<Work> _queue;
    std::set<std::string> _failed;
    bool _isRunning = false;
    std::future<void> _run;
};

} // namespace engine
