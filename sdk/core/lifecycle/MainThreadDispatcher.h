#pragma once

#include "engine/core/Threads.h"
#include <future>

namespace sdk
{

// Runs `action` at once on the main thread; from another one it is left to the next frame.
void SwitchToMainThreadIfNeeded(std::function<void()> action);

namespace MainThreadDispatcher
{

// Runs `work` on the main thread and passes on its result or exception. Another thread waits for the next
// frame, so this is not for InBackground, whose work a frame may wait for.
template <class Work> auto Invoke(Work work) -> decltype(work())
{
    if (engine::OnMainThread())
        return work();
    auto task = std::make_shared<std::packaged_task<decltype(work())()>>(std::move(work));
    auto result = task->get_future();
    engine::PostToMain([task = std::move(task)] { (*task)(); });
    return result.get(); // throws, too, when the program ends before that frame
}

} // namespace MainThreadDispatcher

} // namespace sdk
