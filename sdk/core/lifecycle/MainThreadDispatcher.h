#pragma once

#include "engine/tasks/Threads.h"
#include <future>

namespace sdk
{

// Runs `action` immediately on the main thread. Any other thread posts it to the next frame.
void SwitchToMainThreadIfNeeded(std::function<void()> action);

namespace MainThreadDispatcher
{

// Runs `work` on the main thread and returns its result or rethrows its exception. Any other thread blocks
// until the next frame. Not for engine::RunOnWorker: a frame may wait for that work (deadlock).
template <class Work> auto Invoke(Work work) -> decltype(work())
{
    if (engine::IsOnMainThread())
        return work();
    auto task = std::make_shared<std::packaged_task<decltype(work())()>>(std::move(work));
    auto result = task->get_future();
    engine::PostToMain([task = std::move(task)] { (*task)(); });
    return result.get(); // throws std::future_error if the program ends before that frame
}

} // namespace MainThreadDispatcher

} // namespace sdk
