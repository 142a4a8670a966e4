#include "engine/core/Signal.h"
#include "Engine.h"
#include "tasks/Failure.h"
#include "tasks/Time.h"
#include <algorithm>

namespace engine
{

Task detail::SignalWait()
{
    return Engine::TaskOf(std::make_shared<Job>());
}

void detail::RaiseWaits(const std::vector<Task>& waits)
{
    for (const Task& wait : waits)
        Engine::JobOf(wait)->Close();
}

void detail::StopWaits(std::vector<Task> waits)
{
    std::ranges::move(waits, std::back_inserter(TheTime().orphans));
}

void detail::LogListener(const Life& owner)
{
    LogCaught(WhereIs(static_cast<const engine::Life&>(owner).object) + " (listener)");
}

} // namespace engine
