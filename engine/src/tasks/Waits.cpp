#include "Engine.h"

namespace engine
{

void Engine::At(Queue& queue, double seconds, const JobRef& job, std::function<void()> action)
{
    job->queue = &queue;
    job->due = {queue.now + seconds, count++};
    job->atDue = std::move(action);
    queue.due[job->due] = job;
}

void Engine::Pass(Queue& queue, double until)
{
    while (!queue.due.empty() && queue.due.begin()->first.first <= until)
    {
        auto event = queue.due.extract(queue.due.begin());
        queue.now = std::max(queue.now, event.key().first);
        event.mapped()->queue = nullptr;
        std::exchange(event.mapped()->atDue, {})();
    }
    queue.now = until;
}

static Task WaitIn(Queue& queue, float seconds)
{
    if (seconds <= 0)
        return NextFrame();
    JobRef job = Engine::NewWait();
    Engine::At(queue, seconds, job, [job = job.get()] { Engine::Close(job->shared_from_this()); });
    return Engine::TaskOf(job);
}

Task Seconds(float seconds)
{
    return WaitIn(Engine::game, seconds);
}

Task RealSeconds(float seconds)
{
    return WaitIn(Engine::real, seconds);
}

Task NextFrame()
{
    JobRef job = Engine::nextFrame.emplace_back(Engine::NewWait());
    job->nextFrame = true;
    return Engine::TaskOf(job);
}

Task FrameEnd()
{
    JobRef job = Engine::frameEnd.emplace_back(Engine::NewWait());
    job->nextFrame = true;
    return Engine::TaskOf(job);
}

static Task RunAfter(float seconds, std::function<void()> action)
{
    co_await Seconds(seconds);
    action();
}

Task Scene::After(float seconds, std::function<void()> action)
{
    return RunAfter(seconds, std::move(action));
}

} // namespace engine
