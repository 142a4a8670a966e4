#include "engine/host/Writer.h"

#include "engine/core/Log.h"
#include "engine/host/Files.h"
#include "tasks/Workers.h"
#include <utility>

namespace engine
{

void Writer::Write(std::string file, std::string content)
{
    {
        std::lock_guard lock(_mutex);
        _next = {std::move(file), std::move(content)};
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

void Writer::Run()
{
    while (std::optional<Work> work = Next())
        try
        {
            Files::Write(work->file, work->content);
            _failed = false;
        }
        catch (const std::exception& error)
        {
            Log::Error(error.what());
            _failed = true;
        }
}

std::optional<Writer::Work> Writer::Next()
{
    std::lock_guard lock(_mutex);
    _runs = _next.has_value();
    return std::exchange(_next, std::nullopt);
}

} // namespace engine
