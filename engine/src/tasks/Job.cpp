#include "Engine.h"

namespace engine
{

Job::~Job()
{
    if (!error || errorSeen)
        return;
    try
    {
        std::rethrow_exception(error);
    }
    catch (const std::exception& thrown)
    {
        Log::Exception(function + ": " + thrown.what());
    }
}

JobRef Engine::NewWait()
{
    auto job = std::make_shared<Job>();
    job->owned = true;
    return job;
}

void Engine::WaitFor(const JobRef& waiter, const JobRef& part)
{
    waiter->parts.push_back(part);
    if (part)
        ++part->waiters;
}

void Engine::Leave(const JobRef& part)
{
    if (part && --part->waiters == 0 && part->owned)
        Stop(part);
}

void Engine::End(const JobRef& job)
{
    if (job->queue)
        job->queue->due.erase(job->due);
    job->queue = nullptr;
    job->atDue = {};
    job->parts.clear();
    for (auto& action : std::exchange(job->onEnd, {}))
        action();
}

void Engine::Close(const JobRef& job)
{
    if (job->state != Job::Running)
        return;
    job->state = Job::Done;
    End(job);
}

void Engine::Stop(JobRef job)
{
    if (!job || job->state != Job::Running)
        return;
    job->state = Job::Stopped;
    for (const JobRef& part : std::exchange(job->parts, {}))
        Leave(part);
    if (job->frame && !job->executing)
        std::exchange(job->frame, {}).destroy();
    End(job);
}

void Engine::Finish(JobRef job)
{
    if (!job || job->state != Job::Running || job->executing)
        return;
    Resume(job);
    if (job->queue)
    {
        job->queue->due.erase(job->due);
        job->queue = nullptr;
        return std::exchange(job->atDue, {})();
    }
    if (job->nextFrame)
        return Close(job);
    for (int round = 0; job->state == Job::Running; ++round)
    {
        if (round == 1000)
            return Stop(job);
        bool any = false;
        for (const JobRef& part : std::vector(job->parts))
            if (part && part->owned && part->state == Job::Running)
            {
                Finish(part);
                any |= part->state != Job::Running;
            }
        if (!any)
            return;
    }
}

void Engine::Pause(const JobRef& job)
{
    if (!job || job->state != Job::Running || job->paused)
        return;
    job->paused = true;
    if (job->queue)
    {
        job->pausedAt = job->queue->now;
        job->queue->due.erase(job->due);
    }
    for (const JobRef& part : job->parts)
        if (part && part->owned && part->waiters == 1)
            Pause(part);
}

void Engine::Resume(const JobRef& job)
{
    if (!job || job->state != Job::Running || !job->paused)
        return;
    job->paused = false;
    if (job->queue)
    {
        double away = job->queue->now - job->pausedAt;
        job->start += away;
        job->due.first += away;
        job->queue->due[job->due] = job;
    }
    for (const JobRef& part : std::vector(job->parts))
        Resume(part);
    if (std::exchange(job->woken, false))
        Continue(job);
}

void Engine::Continue(const JobRef& job)
{
    if (job->state != Job::Running)
        return;
    if (job->paused)
    {
        job->woken = true;
        return;
    }
    job->parts.clear();
    job->executing = true;
    job->frame.resume();
}

} // namespace engine
