#pragma once

#include "engine/tasks/Future.h"

// Threading rules. From any thread: completing a Future, the functions in this file except RunOnWorker, Log,
// Files, WorkQueue, The, and functions without state, such as FromJson and Clock::FormatDate. Only from the
// main thread: all else, such as nodes, tasks, signals, Assets, Preferences and Random.
namespace engine
{

bool IsOnMainThread();

// Queues `action` for the main thread, which runs it before the next OnFrame, in the order of the calls.
void PostToMain(std::function<void()> action);

// By default, each frame waits for all background work, so that runs are reproducible. Window turns this off
// for a smooth frame rate.
void SetFramesWaitForWorkers(bool wait);
bool FramesWait();

// Makes frames wait for work on a thread of your own, too, until the returned pointer is released.
[[nodiscard]] std::shared_ptr<void> TrackBackgroundWork();

namespace detail
{
Task StartOnWorker(std::function<void()> work); // throws what `work` throws
}

// Runs `work` on a worker thread and returns its result. `work` captures values, never a node or a Ref.
template <class Work> auto RunOnWorker(Work work) -> Future<decltype(work())>
{
    auto result = std::make_shared<std::optional<decltype(work())>>();
    co_await detail::StartOnWorker([=] { *result = work(); });
    co_return std::move(**result);
}

} // namespace engine
