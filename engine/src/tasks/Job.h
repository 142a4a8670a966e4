#pragma once

#include "engine/core/Task.h"
#include "tasks/Life.h"

namespace engine
{

class Failure;
using JobRef = std::shared_ptr<Job>;

// The shared state of a Task. Jobs that wait for each other hold references to each other until one ends.
struct Job : std::enable_shared_from_this<Job>
{
    Job() = default;
    Job(const Job&) = delete;
    virtual ~Job() = default;

    enum { Running, Done, Stopped } state = Running;
    bool owned = true;    // stops with the last job that waits for it
    bool endless = false; // repeats forever, so Finish stops it
    std::shared_ptr<Failure> failure;

    void BelongTo(Object* owner); // nullptr: no owner, so it runs to its end
    Object* Owner() const { return _owner; }
    void WaitFor(const JobRef& part);

    void Close(); // ends it as Done
    void Stop();
    void Finish();
    void Pause() { Hold(_paused, true); }
    void Resume();

protected:
    virtual void OnDependencyEnded(Job&) {} // called when a job that it waits for has ended
    virtual void Halt() {}                  // called when it is stopped
    virtual void OnEnded() {}               // called when it has ended, done or stopped
    virtual bool Skip() { return false; }   // called by Finish: ends at once, or returns false
    virtual void Rest() {}                  // called when it or the job that waits for it is paused
    virtual void GoOn() {}                  // called when it is resumed

    void ReleaseDependencies(); // stops waiting, and stops parts that no other job waits for

    bool Rests() const { return _paused || _waiterRests; }
    const std::vector<JobRef>& Parts() const { return _parts; }

private:
    void End();
    bool FinishParts();
    bool HasSingleWaiter() const { return owned && _waiters.size() == 1; } // with which it is paused
    void Hold(bool& reason, bool holds);

    std::vector<JobRef> _parts;   // the jobs that it waits for
    std::vector<JobRef> _waiters; // the jobs that wait for it
    bool _paused = false;
    bool _waiterRests = false;
    bool _isFinishing = false;
    Object* _owner = nullptr;
    std::list<JobRef>* _list = nullptr;
    std::list<JobRef>::iterator _place;
};

// All running jobs of an object, the oldest first.
std::vector<JobRef> JobsOf(const Object& object);

// Running jobs that don't stop with an object: those of services, and of static and free functions.
std::vector<JobRef> UnownedJobs();

} // namespace engine
