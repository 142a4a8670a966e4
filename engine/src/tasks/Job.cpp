#include "tasks/Job.h"
#include "Engine.h"
#include "engine/core/Service.h"
#include <algorithm>

namespace engine
{

// Jobs that no object owns. Never destroyed, as static objects may have tasks until the program exits.
static std::list<JobRef>& Lasting()
{
    static auto& lasting = *new std::list<JobRef>;
    return lasting;
}

void Job::BelongTo(Object* owner)
{
    _owner = owner;
    owned = owner && !dynamic_cast<Service*>(owner);
    _list = owned ? &Engine::LifeOf(*owner).jobs : &Lasting();
    _place = _list->insert(_list->end(), shared_from_this());
    if (owner && Engine::LifeOf(*owner).ending)
        Stop();
}

void Job::WaitFor(const JobRef& part)
{
    _parts.push_back(part);
    part->_waiters.push_back(shared_from_this());
    if (Rests() && part->HasSingleWaiter())
        part->Hold(part->_waiterRests, true);
}

void Job::Close()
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
    Halt();
    End();
}

void Job::End()
{
    JobRef self = shared_from_this();
    if (std::list<JobRef>* list = std::exchange(_list, nullptr))
        list->erase(_place);
    OnEnded();
    for (const JobRef& part : std::exchange(_parts, {}))
        std::erase(part->_waiters, self);
    for (const JobRef& waiter : std::exchange(_waiters, {}))
    {
        std::erase(waiter->_parts, self);
        if (waiter->state == Running)
            waiter->OnDependencyEnded(*this);
    }
}

void Job::ReleaseDependencies()
{
    for (const JobRef& part : std::exchange(_parts, {}))
    {
        std::erase(part->_waiters, shared_from_this());
        if (part->_waiters.empty() && part->owned)
            part->Stop();
        else
            part->Hold(part->_waiterRests, false);
    }
}

// Finish stops a job that has not ended after so many waits: it is an endless loop.
constexpr int EndlessRounds = 1000;

void Job::Finish()
{
    JobRef self = shared_from_this();
    Resume();
    if (endless)
        return Stop();
    if (state != Running || _isFinishing || Skip())
        return;
    _isFinishing = true; // jobs may wait for each other in a circle
    for (int round = 0; state == Running && FinishParts(); ++round)
        if (round == EndlessRounds)
            Stop();
    _isFinishing = false;
}

// Finishes the jobs that this one waits for. Returns false if only a signal or a result can end them.
bool Job::FinishParts()
{
    bool any = false;
    for (const JobRef& part : std::vector(_parts))
        if (state == Running && part->owned && part->state == Running)
        {
            part->Finish();
            any |= part->state != Running;
        }
    return any;
}

void Job::Resume()
{
    Hold(_waiterRests, false);
    Hold(_paused, false);
}

void Job::Hold(bool& reason, bool holds)
{
    bool rested = Rests();
    reason = holds;
    if (state != Running || Rests() == rested)
        return;
    JobRef self = shared_from_this();
    for (const JobRef& part : std::vector(_parts))
        if (!holds || part->HasSingleWaiter())
            part->Hold(part->_waiterRests, holds);
    holds ? Rest() : GoOn();
}

std::vector<JobRef> JobsOf(const Object& object)
{
    const std::list<JobRef>& own = Engine::LifeOf(object).jobs;
    std::vector<JobRef> jobs(own.begin(), own.end());
    std::ranges::copy_if(Lasting(), std::back_inserter(jobs),
                         [&](const JobRef& job) { return job->Owner() == &object; });
    return jobs;
}

std::vector<JobRef> UnownedJobs()
{
    return {Lasting().begin(), Lasting().end()};
}

} // namespace engine
