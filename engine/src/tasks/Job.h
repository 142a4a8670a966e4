#pragma once

#include "engine/core/Task.h"
#include "tasks/Life.h"

namespace engine
{

class Failure;
using JobRef = std::shared_ptr<Job>;

// The state behind a Task. Jobs that wait for each other keep each other in memory until one of them ends.
struct Job : std::enable_shared_from_this<Job>
{
    Job() = default;
    Job(const Job&) = delete;
    virtual ~Job() = default;

    enum { Running, Done, Stopped } state = Running;
    bool owned = true;    // ends with the last job that waits for it
    bool endless = false; // can't be finished
    std::shared_ptr<Failure> failure;

    void BelongTo(Object* owner); // null: to no object
    Object* Owner() const { return _owner; }
    void WaitFor(const JobRef& part);

    void Close(); // it is done
    void Stop();
    void Finish();
    void Pause() { Hold(_paused, true); }
    void Resume();

protected:
    virtual void PartEnded(Job&) {}
    virtual void Halt() {}                // it was stopped
    virtual void LetGo() {}               // it has ended, one way or the other
    virtual bool Skip() { return false; } // ends at once, if it can
    virtual void Rest() {}                // it was paused, or the job that waits for it
    virtual void GoOn() {}

    void LeaveParts(); // stops those that no other job waits for

    bool Rests() const { return _paused || _waiterRests; }
    const std::vector<JobRef>& Parts() const { return _parts; }

private:
    void End();
    bool FinishParts();
    bool Serves() const { return owned && _waiters.size() == 1; } // only one other job needs it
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

// All that an object has started and that is under way, the oldest first.
std::vector<JobRef> JobsOf(const Object& object);

// Jobs that end with no object: those of services, and of static and free functions.
std::vector<JobRef> LastingJobs();

} // namespace engine
