#pragma once

#include "engine/tasks/Task.h"
#include "tasks/Life.h"

namespace engine
{

class Failure;
using JobRef = std::shared_ptr<Job>;

// The shared state of a Task. Jobs that wait for each other hold references to each other until one ends.
//
//     CoroutineJob                a function that uses co_await
//     Timer                       Seconds, RealSeconds
//     Tween                       an animation: a timer with a step in every frame
//     FrameWait                   NextFrame, FrameEnd; in Timer.cpp
//     AllJob, AnyJob, OverJob     All, Any, Task::Over; in Combinators.cpp
//     Job                         the next time a signal is raised, or a Future that is its own promise
struct Job : std::enable_shared_from_this<Job>
{
    Job() = default;
    Job(const Job&) = delete;
    virtual ~Job() = default;

    enum { Running, Done, Stopped } state = Running;
    bool isEndless = false; // repeats forever, so Finish stops it
    std::shared_ptr<Failure> failure;

    // Stopped and finished along with the job that waits for it; stops if a job that it waits for is stopped.
    // False for independent tasks, see Task.
    bool isDependent = true;

    void SetOwner(Object* owner); // also sets isDependent; nullptr: no owner
    Object* Owner() const { return _owner; }
    void WaitFor(const JobRef& dependency);

    void Complete(); // ends it as Done
    void Stop();
    void Finish();

protected:
    virtual void OnDependencyEnded(Job&) {}       // called when a job that it waits for has ended
    virtual void OnStopped() {}                   // called when it is stopped
    virtual void OnEnded() {}                     // called when it has ended, done or stopped
    virtual bool TryFinishNow() { return false; } // called by Finish: ends at once, or returns false

    void ReleaseDependencies(); // stops waiting, and stops dependent jobs that no other job waits for

    const std::vector<JobRef>& Dependencies() const { return _dependencies; }

private:
    void End();
    bool FinishDependencies();

    std::vector<JobRef> _dependencies; // the jobs that it waits for
    std::vector<JobRef> _waiters;      // the jobs that wait for it
    bool _isFinishing = false;
    Object* _owner = nullptr;
    std::list<JobRef>* _list = nullptr; // the owner's running jobs, or those without an owner
    std::list<JobRef>::iterator _listPosition;
};

// All running jobs of an object, the oldest first.
std::vector<JobRef> JobsOf(const Object& object);

// Running jobs that don't stop with an object: those of services, and of static and free functions.
std::vector<JobRef> UnownedJobs();

} // namespace engine
