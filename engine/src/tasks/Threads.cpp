/*
 * Does without worker threads: posted actions become timers of zero seconds, and background work
 * runs in a coroutine after a wait for NextFrame.
 */
#include "engine/core/Threads.h"
#include "Engine.h"

namespace engine
{

bool OnMainThread()
{
    return true;
}

void PostToMain(std::function<void()> action)
{
    Scene::After(0, std::move(action));
}

Task detail::OnWorker(std::function<void()> work)
{
    co_await NextFrame();
    work();
}

} // namespace engine
