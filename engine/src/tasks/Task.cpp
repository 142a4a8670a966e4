#include "Engine.h"

namespace engine
{

Task& Task::operator=(Task next)
{
    if (_job != next._job)
        Engine::Stop(std::exchange(_job, next._job));
    return *this;
}

void Task::Stop()
{
    Engine::Stop(_job);
}

void Task::Finish()
{
    Engine::Finish(_job);
}

void Task::Pause()
{
    Engine::Pause(_job);
}

void Task::Resume()
{
    Engine::Resume(_job);
}

bool Task::Running() const
{
    return _job && _job->state == Job::Running;
}

bool Task::Done() const
{
    return !_job || _job->state == Job::Done;
}

static void PassError(const JobRef& from, const JobRef& to)
{
    if (!from || !from->error)
        return;
    to->error = from->error;
    from->errorSeen = true;
}

static void AtEnd(const JobRef& job, std::function<void()> action)
{
    if (job && job->state == Job::Running)
        job->onEnd.push_back(action);
    else
        action();
}

Task Task::Over() const
{
    JobRef over = Engine::NewWait();
    Engine::WaitFor(over, _job);
    AtEnd(_job, [over, job = _job.get()] {
        if (job)
            PassError(job->shared_from_this(), over);
        Engine::Close(over);
    });
    return Task(over);
}

Task All(std::vector<Task> tasks)
{
    JobRef all = Engine::NewWait();
    auto missing = std::make_shared<size_t>(tasks.size());
    for (const Task& task : tasks)
        Engine::WaitFor(all, Engine::JobOf(task));
    if (tasks.empty())
        Engine::Close(all);
    for (const JobRef& job : std::vector(all->parts))
        AtEnd(job, [=, job = job.get()] {
            if (job && job->state == Job::Stopped)
                return Engine::Stop(all);
            if (job)
                PassError(job->shared_from_this(), all);
            if (--*missing == 0)
                Engine::Close(all);
        });
    return Engine::TaskOf(all);
}

Later<int> Any(std::vector<Task> tasks)
{
    Later<int> first;
    JobRef any = Engine::JobOf(first);
    any->owned = true;
    auto left = std::make_shared<size_t>(tasks.size());
    for (const Task& task : tasks)
        Engine::WaitFor(any, Engine::JobOf(task));
    int place = 0;
    for (const JobRef& job : std::vector(any->parts))
        AtEnd(job, [=, job = job.get(), place = place++] {
            if (any->state != Job::Running)
                return;
            if (job && job->state == Job::Stopped)
                return --*left == 0 ? Engine::Stop(any) : void();
            if (job)
                PassError(job->shared_from_this(), any);
            for (const JobRef& other : std::exchange(any->parts, {}))
                Engine::Leave(other);
            first(place);
        });
    return first;
}

} // namespace engine
