/*
 * Makes the waits of signals as bare jobs, which CompleteWaits completes at once, whereas
 * StopWaits only queues them in orphanedWaits, to be stopped later by the scheduler's
 * StopOrphanedWaits.
 */
#include "engine/tasks/Signal.h"
#include "Engine.h"
#include "tasks/Failure.h"
#include "tasks/Scheduler.h"
#include <algorithm>

namespace engine
{

Task detail::MakeSignalWait()
{
    return Engine::TaskOf(std::make_shared<Job>());
}

void detail::CompleteWaits(const std::vector<Task>& waits)
{
    for (const Task& wait : waits)
        Engine::JobOf(wait)->Complete();
}

void detail::StopWaits(std::vector<Task> waits)
{
    std::ranges::move(waits, std::back_inserter(TheScheduler().orphanedWaits));
}

void detail::LogListenerException(const Life& owner)
{
    LogCurrentException(DescribeObject(static_cast<const engine::Life&>(owner).object) + " (listener)");
}

} // namespace engine
