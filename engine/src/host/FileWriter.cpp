/*
 * Writes files in the background: Write queues the content and starts Run on another thread unless
 * it is still going, and Run takes work from Next until the queue is empty.
 */
#include "engine/host/FileWriter.h"

#include "engine/host/Files.h"
#include "engine/host/Log.h"
#include "engine/tasks/Threads.h"
#include <utility>

namespace engine
{

void FileWriter::Write(std::string file, std::string content)
{
    {
        std::lock_guard lock(_mutex);
        if (!_queue.empty() && _queue.back().file == file)
            _queue.pop_back();
        _queue.push_back({std::move(file), std::move(content)});
        // Assigning _run waits for the previous task. This ends even though the lock is held: Next
        // cleared _isRunning under the same lock, and Run returns after that without needing it
        // again.
        if (!std::exchange(_isRunning, true))
            _run = std::async(std::launch::async, [this] { Run(); });
    }
    if (FramesWait())
        Finish();
}

void FileWriter::Finish()
{
    if (_run.valid())
        _run.wait();
}

bool FileWriter::HasFailed(const std::string& file)
{
    std::lock_guard lock(_mutex);
    return _failed.contains(file);
}

void FileWriter::Run()
{
    while (std::optional<Work> work = Next())
        try
        {
            Files::Write(work->file, work->content);
        }
        catch (const std::exception& error)
        {
            Log::Error(error.what());
            std::lock_guard lock(_mutex);
            _failed.insert(work->file);
        }
}

std::optional<FileWriter::Work> FileWriter::Next()
{
    std::lock_guard lock(_mutex);
    _isRunning = !_queue.empty();
    if (!_isRunning)
        return {};
    Work next = std::move(_queue.front());
    _queue.erase(_queue.begin());
    _failed.erase(next.file);
    return next;
}

} // namespace engine
