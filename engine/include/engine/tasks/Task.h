#pragma once

#include "engine/tree/Object.h"
#include <vector>

namespace engine
{

struct Job;

// An asynchronous operation on the main thread: a delay, an animation, a sound, a load, a sequence of them.
// A function that returns Task and uses co_await starts when it is called and runs until its first wait.
//
// Ownership: a component owns the tasks of its member functions. They stop when it is destroyed, so code
// after a co_await never runs with a dangling `this`. Tasks of services and of static or free functions run
// to their end, unless the function has an Object& as its first parameter: that object is then the owner.
//
// Cancellation: a stopped task never resumes, and component tasks that wait for it are stopped, too. So are
// the tasks that only it waits for, except independent ones. Cleanup code that must always run belongs in a
// Finally.
//
// Independent tasks are not stopped or finished along with a task that waits for them. These are the
// coroutines of services and of static or free functions without an owner, and default-constructed Futures.
class Task
{
public:
    struct promise_type;

    Task() = default; // already done
    Task(const Task&) = default;
    Task(Task&&) = default;

    // Assignment stops the task that the variable held before; `task = {}` just stops it. Destroying the
    // variable does not stop the task.
    Task& operator=(Task next);

    void Stop();

    // Fast-forwards the task within this call: animations jump to their end, delays elapse at once, and the
    // tasks that wait for it resume. It still waits for signals, for the result of a Future and for
    // independent tasks. Endless tasks are stopped, as are those with more than 10,000 waits.
    void Finish();

    bool Running() const;
    bool Done() const; // has returned or thrown; false if it was stopped

    // A task that completes when this one ends or is stopped, for components that must continue in any case.
    Task Over() const;

protected:
    friend struct Engine;
    explicit Task(std::shared_ptr<Job> job) : _job(std::move(job)) {}

    std::shared_ptr<Job> _job;
};

// Waits for `seconds` of game time. Waits end in the order in which they are due, even within one frame, and
// the next wait counts from the due time, so a chain of waits does not drift. 0 waits for the next frame.
[[nodiscard("co_await it")]] Task Seconds(float seconds);

// Waits for `seconds` of real time, which also passes while the game is paused or slowed down.
[[nodiscard("co_await it")]] Task RealSeconds(float seconds);

// Waits for the next frame, and resumes before OnFrame.
[[nodiscard("co_await it")]] Task NextFrame();

// Waits until late in the current frame: after OnFrame, before layout and drawing. Waiting for it again from
// there resumes in the next frame.
[[nodiscard("co_await it")]] Task FrameEnd();

// Waits for all these tasks and signals. If one is stopped, so are the others, except independent ones.
Task All(std::vector<Task> tasks);
template <class... Tasks> Task All(Tasks&&... tasks)
{
    return All(std::vector{Task(tasks)...});
}

} // namespace engine

#include "engine/tasks/detail/Coroutine.h"
