/*
 * Writes files on a background thread, in the order they were handed in. Write queues the content
 * and starts Run if none is going; Run takes entries through Next until the queue is empty. _mutex
 * guards the queue, _runs and _failed.
 */
#include "engine/host/Writer.h"

#include "engine/core/Log.h"
#include "engine/host/Files.h"
#include "tasks/ThreadPool.h"
#include <utility>

namespace engine
{

void Writer::Write(std::string file, std::string content)
{
    {
        std::lock_guard lock(_mutex);
        // Only the last entry is replaced, so writes to A, B and A again still reach the disk in
        // that order.
        if (!_waiting.empty() && _waiting.back().file == file)
            _waiting.pop_back();
        _waiting.push_back({std::move(file), std::move(content)});
        if (!std::exchange(_runs, true))
            _running = std::async(std::launch::async, [this] { Run(); });
    }
    if (FramesWait())
        Finish();
}

void Writer::Finish()
{
    if (_running.valid())
        _running.wait();
}

bool Writer::HasFailed(const std::string& file)
{
    std::lock_guard lock(_mutex);
    return _failed.contains(file);
}

void Writer::Run()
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

std::optional<Writer::Work> Writer::Next()
{
    std::lock_guard lock(_mutex);
    // Decided under the lock that Write also takes: either Run still sees a new entry, or Write
    // sees _runs false and starts another.
    _runs = !_waiting.empty();
    if (!_runs)
        return {};
    Work next = std::move(_waiting.front());
    _waiting.erase(_waiting.begin());
    _failed.erase(next.file);
    return next;
}

} // namespace engine
