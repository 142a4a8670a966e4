#include "tasks/Job.h"
#include "Engine.h"
#include "engine/tree/Service.h"
#include <algorithm>

namespace engine
{

// Jobs that no object owns. Never destroyed, as static objects may have tasks until the program exits.
static std::list<JobRef>& UnownedList()
{
    static auto& list = *new std::list<JobRef>;
    return list;
}

void Job::SetOwner(Object* owner)
{
    _owner = owner;
    isDependent = owner && !dynamic_cast<Service*>(owner);
    _list = isDependent ? &Engine::LifeOf(*owner).jobs : &UnownedList();
    _listPosition = _list->insert(_list->end(), shared_from_this());
    if (owner && Engine::LifeOf(*owner).isDestroyed)
        Stop();
}

void Job::WaitFor(const JobRef& dependency)
{
    _dependencies.push_back(dependency);
    dependency->_waiters.push_back(shared_from_this());
}

void Job::Complete()
{
    if (state != Running)
        return;
    state = Done;
    End();
}

void Job::Stop()
{
    if (state != Running)
        return;
    JobRef self = shared_from_this();
    state = Stopped;
    ReleaseDependencies();
    OnStopped();
    End();
}

void Job::End()
{
    JobRef self = shared_from_this();
    if (std::list<JobRef>* list = std::exchange(_list, nullptr))
        list->erase(_listPosition);
    OnEnded();
    for (const JobRef& dependency : std::exchange(_dependencies, {}))
        std::erase(dependency->_waiters, self);
    for (const JobRef& waiter : std::exchange(_waiters, {}))
    {
        std::erase(waiter->_dependencies, self);
        if (waiter->state == Running)
            waiter->OnDependencyEnded(*this);
    }
}

void Job::ReleaseDependencies()
{
    for (const JobRef& dependency : std::exchange(_dependencies, {}))
    {
        std::erase(dependency->_waiters, shared_from_this());
        if (dependency->_waiters.empty() && dependency->isDependent)
            dependency->Stop();
    }
}

// Finish stops a job that has not ended after so many waits: it is an endless loop.
constexpr int MaxFinishRounds = 10'000;

void Job::Finish()
{
    JobRef self = shared_from_this();
    if (isEndless)
        return Stop();
    if (state != Running || _isFinishing || TryFinishNow())
        return;
    _isFinishing = true; // jobs may wait for each other in a circle
    for (int round = 0; state == Running && FinishDependencies(); ++round)
        if (round == MaxFinishRounds)
            Stop();
    _isFinishing = false;
}

// Finishes the jobs that this one waits for. Returns false if only a signal or a result can end them.
bool Job::FinishDependencies()
{
    bool any = false;
    for (const JobRef& dependency : std::vector(_dependencies))
        if (state == Running && dependency->isDependent && dependency->state == Running)
        {
            dependency->Finish();
            any |= dependency->state != Running;
        }
    return any;
}

std::vector<JobRef> JobsOf(const Object& object)
{
    const std::list<JobRef>& own = Engine::LifeOf(object).jobs;
    std::vector<JobRef> jobs(own.begin(), own.end());
    std::ranges::copy_if(UnownedList(), std::back_inserter(jobs),
                         [&](const JobRef& job) { return job->Owner() == &object; });
    return jobs;
}

std::vector<JobRef> UnownedJobs()
{
    return {UnownedList().begin(), UnownedList().end()};
}

} // namespace engine
