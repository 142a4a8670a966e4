/*
 * Runs tasks as shared jobs. A co_await suspends the waiting coroutine and adds an action to onEnd
 * of the awaited job; End runs these actions, which continue or stop the waiter. Timers lie in a
 * queue sorted by due time, from which Pass takes those that are due. Stop, Finish and Pause also
 * reach the parts that a job waits for, within limits set by owned and the number of waiters.
 * Close and Stop act only on a running job, so it ends once.
 */
#include "Engine.h"
#include "engine/core/Finally.h"
#include "engine/core/Threads.h"

namespace engine
{

using detail::Guarded;

Job::~Job()
{
    // errorSeen is set when a co_await rethrows the error or PassError hands it on. Otherwise it
    // is logged here, when the last reference goes.
    if (!error || errorSeen)
        return;
    try
    {
        std::rethrow_exception(error);
    }
    catch (const std::exception& thrown)
    {
        Log::Error(function + ": " + thrown.what());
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
    // A null part is listed too, so that All and Any have one entry for each task, in the same
    // order.
    waiter->parts.push_back(part);
    if (part)
        ++part->waiters;
}

void Engine::Leave(const JobRef& part)
{
    // Only an owned part stops when its last waiter leaves; others run on.
    if (part && --part->waiters == 0 && part->owned)
        Stop(part);
}

void Engine::End(const JobRef& job)
{
    // Takes a pending timer out of its queue, so that it can't fire after the end.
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
    // The state changes before End, because the onEnd actions read it to choose between continuing
    // and stopping.
    job->state = Job::Done;
    End(job);
}

// Takes the reference by value: the job must outlive the parts, frame and actions released here,
// which may hold the other references.
void Engine::Stop(JobRef job)
{
    if (!job || job->state != Job::Running)
        return;
    job->state = Job::Stopped;
    for (const JobRef& part : std::exchange(job->parts, {}))
        Leave(part);
    // A running coroutine can't be destroyed. Suspend does it at the next co_await, or
    // Promise::Finish at its end.
    if (job->frame && !job->executing)
        std::exchange(job->frame, {}).destroy();
    End(job);
}

void Engine::Finish(JobRef job)
{
    if (!job || job->state != Job::Running || job->executing)
        return;
    // A paused timer is not in its queue; Resume puts it back, so that the code below can treat it
    // like any other.
    Resume(job);
    if (job->queue)
    {
        // Runs the timer's action right now, without moving the queue's clock.
        job->queue->due.erase(job->due);
        job->queue = nullptr;
        return std::exchange(job->atDue, {})();
    }
    if (job->nextFrame)
        return Close(job);
    // Each round ends what the job waits for, which may resume its coroutine up to the next
    // co_await. A task of Every has no end of its own: it can run its action 1000 times here
    // before it is stopped.
    for (int round = 0; job->state == Job::Running; ++round)
    {
        if (round == 1000)
            return Stop(job);
        bool any = false;
        // Loops over a copy, since finishing a part may continue this job and clear its list.
        for (const JobRef& part : std::vector(job->parts))
            if (part && part->owned && part->state == Job::Running)
            {
                Finish(part);
                any |= part->state != Job::Running;
            }
        // No owned part has ended, so another round wouldn't help; the job keeps running.
        if (!any)
            return;
    }
}

void Engine::Pause(const JobRef& job)
{
    if (!job || job->state != Job::Running || job->paused)
        return;
    job->paused = true;
    // The job keeps its queue pointer while its entry is gone, which tells Resume to enter it
    // again.
    if (job->queue)
    {
        job->pausedAt = job->queue->now;
        job->queue->due.erase(job->due);
    }
    // A part with other waiters goes on, as they are not paused.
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
        // Moves the timer by the length of the pause: due at 5, paused at 3 and resumed at 10, it
        // is now due at 12, with 2 seconds left as before. The start moves too, so that progress
        // doesn't jump.
        double away = job->queue->now - job->pausedAt;
        job->start += away;
        job->due.first += away;
        job->queue->due[job->due] = job;
    }
    for (const JobRef& part : std::vector(job->parts))
        Resume(part);
    // What it waited for ended during the pause, so the coroutine has to go on now.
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

void Engine::Own(Object& owner, const JobRef& job)
{
    Life& life = LifeOf(owner);
    // The list holds weak references; without this, those of jobs long gone would pile up.
    std::erase_if(life.jobs, [](const auto& job) { return job.expired(); });
    life.jobs.push_back(job);
    // Jobs of a service keep their lasting flag and go on when something they wait for is stopped.
    if (!dynamic_cast<Service*>(&owner))
        job->owned = true, job->lasting = false;
    // An owner that is already gone can't stop the job later, so it is stopped here.
    if (life.over || life.marked)
        Stop(job);
}

void Engine::StopAll(Object& owner)
{
    // Takes the list out first, as stopping a job can run code that changes it. An expired
    // reference gives null, which Stop ignores.
    for (const auto& job : std::exchange(LifeOf(owner).jobs, {}))
        Stop(job.lock());
}

void Engine::At(Queue& queue, double seconds, const JobRef& job, std::function<void()> action)
{
    job->queue = &queue;
    // The running number keeps keys unique and lets timers with the same due time fire in the
    // order they were set.
    job->due = {queue.now + seconds, count++};
    job->atDue = std::move(action);
    queue.due[job->due] = job;
}

void Engine::Pass(Queue& queue, double until)
{
    // Looks at the first entry anew each time, because an action may add a timer that is due
    // within the same pass.
    while (!queue.due.empty() && queue.due.begin()->first.first <= until)
    {
        auto event = queue.due.extract(queue.due.begin());
        // The clock stands at each timer's due time while its action runs, so that waits in a row
        // don't lose time. In a pass from 0 to 1, repeated waits of 0.4 fire at 0.4 and 0.8, and
        // the next is due at 1.2.
        queue.now = std::max(queue.now, event.key().first);
        // The entry is already out of the queue, so End must not erase it again.
        event.mapped()->queue = nullptr;
        std::exchange(event.mapped()->atDue, {})();
    }
    queue.now = until;
}

Task Engine::Animate(Object& owner, const void* member, float seconds, std::function<void(float)> step,
                     Ease ease)
{
    auto job = std::make_shared<Job>();
    Own(owner, job);
    // Set for services as well: the animation stops when its last waiter leaves.
    job->owned = true;
    job->member = member;
    job->start = game.now;
    job->seconds = seconds;
    job->step = [=](float part) { Guarded([&] { step(ease(part)); }); };
    // Two animations of one member would overwrite each other's values, so the older one ends
    // here.
    if (member)
        for (const JobRef& old : std::vector(changes))
            if (old->member == member && old->state == Job::Running)
            {
                // Brings the old animation up to now before it stops: started at 10 for 2 seconds,
                // it shows 0.25 at 10.5. A paused one keeps the value it had.
                if (!old->paused)
                    old->step(std::min(1.f, float(game.now - old->start) / old->seconds));
                Stop(old);
            }
    // The owner may be gone already, or a step above may have stopped the new job.
    if (job->state != Job::Running)
        return Task(job);
    if (seconds <= 0)
    {
        job->step(1);
        Close(job);
        return Task(job);
    }
    job->step(0);
    changes.push_back(job);
    // Captures a plain pointer, as a JobRef stored in the job itself would make the job own
    // itself.
    At(game, seconds, job, [job = job.get()] {
        job->step(1);
        Close(job->shared_from_this());
    });
    return Task(job);
}

// ---------------------------------------------------------------- coroutines

void detail::Guarded(const std::function<void()>& action)
{
    try
    {
        action();
    }
    catch (const std::exception& error)
    {
        Log::Error(error.what());
    }
}

detail::Promise::Promise() : job(std::make_shared<Job>())
{
    job->executing = true;
    // Holds until BelongTo gives the job an owner that is not a service.
    job->lasting = true;
    std::erase_if(Engine::lasting, [](const auto& job) { return job.expired(); });
    Engine::lasting.push_back(job);
}

void detail::Promise::Begin(std::coroutine_handle<> frame)
{
    job->frame = frame;
}

void detail::Promise::NameAfter(const char* function) // "Task game::Shop::Buy(int)"
{
    std::string_view name = function;
    name = name.substr(0, name.find('('));
    // Gives "game::Shop::Buy". Without a space, rfind returns npos, and npos + 1 is 0, so the
    // whole name stays.
    job->function = name.substr(name.rfind(' ') + 1);
}

void detail::Promise::BelongTo(Object& owner)
{
    Engine::Own(owner, job);
}

void detail::Promise::unhandled_exception()
{
    job->error = std::current_exception();
}

void detail::Promise::Finish() noexcept
{
    // The promise and its job member die with the frame, so a copy has to keep the job for Close.
    JobRef ended = job;
    ended->executing = false;
    std::exchange(ended->frame, {}).destroy();
    Engine::Close(ended);
}

void detail::Awaiting::await_resume() const
{
    JobRef job = Engine::JobOf(task);
    if (job && job->error)
    {
        job->errorSeen = true;
        std::rethrow_exception(job->error);
    }
}

void detail::Awaiting::Suspend(std::shared_ptr<Job> waiter)
{
    waiter->executing = false;
    if (waiter->state == Job::Stopped) // while it ran
        return std::exchange(waiter->frame, {}).destroy();
    JobRef job = Engine::JobOf(task);
    // The action is stored in the awaited job and so holds only a plain pointer to it, but a full
    // reference to the waiter.
    auto goOn = [waiter, job = job.get()] {
        if (job->state == Job::Done || waiter->lasting)
            Engine::Continue(waiter);
        else
            Engine::Stop(waiter);
    };
    // A stopped job won't run its onEnd actions again, so the waiter is dealt with here.
    if (job->state == Job::Stopped)
        return goOn();
    Engine::WaitFor(waiter, job);
    // A wait that begins while the waiter is paused must not let its time run.
    if (waiter->paused && job->owned)
        Engine::Pause(job);
    job->onEnd.push_back(goOn);
}

void detail::ThrowWithoutResult()
{
    throw std::runtime_error("what a task waited for was stopped before it had a result");
}

std::shared_ptr<Job> detail::OpenJob()
{
    return std::make_shared<Job>();
}
void detail::CloseJob(const std::shared_ptr<Job>& job)
{
    Engine::Close(job);
}
Task detail::SignalWait()
{
    return Engine::TaskOf(Engine::NewWait());
}
void detail::Raise(const Task& wait)
{
    Engine::Close(Engine::JobOf(wait));
}

// ---------------------------------------------------------------- Task.h, Later.h

Task& Task::operator=(Task next)
{
    // Assigning another task stops the old one, and the same job is left alone. The member already
    // holds the new job when the stop runs its actions.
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
    // An empty task counts as done.
    return !_job || _job->state == Job::Done;
}

static void PassError(const JobRef& from, const JobRef& to)
{
    if (!from || !from->error)
        return;
    to->error = from->error;
    // From here on the receiving job is responsible for the error, so it isn't logged twice.
    from->errorSeen = true;
}

static void AtEnd(const JobRef& job, std::function<void()> action)
{
    // A null or ended job runs no more onEnd actions, so the action is called at once.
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
        // Closes even if the task was stopped, so that the waiter can go on.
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
    // Loops over a copy, since AtEnd may act at once and stop the job, which empties its parts.
    for (const JobRef& job : std::vector(all->parts))
        AtEnd(job, [=, job = job.get()] {
            // One stopped task stops the whole, and Stop then leaves the other parts.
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
    // Counts the tasks that have not been stopped; when the last one is, there can be no winner.
    auto left = std::make_shared<size_t>(tasks.size());
    for (const Task& task : tasks)
        Engine::WaitFor(any, Engine::JobOf(task));
    int place = 0;
    for (const JobRef& job : std::vector(any->parts))
        AtEnd(job, [=, job = job.get(), place = place++] {
            // The first task to finish decides; later ones find the job ended.
            if (any->state != Job::Running)
                return;
            if (job && job->state == Job::Stopped)
                return --*left == 0 ? Engine::Stop(any) : void();
            if (job)
                PassError(job->shared_from_this(), any);
            // Leaves the losers explicitly, because End only clears the list and would let owned
            // ones run on.
            for (const JobRef& other : std::exchange(any->parts, {}))
                Engine::Leave(other);
            first(place);
        });
    return first;
}

static Task WaitIn(Queue& queue, float seconds)
{
    // Without a positive time it still waits for the next frame, so a loop around it can't block
    // the current one.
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
    // Lets Finish close the job at once, as it has no timer to run.
    job->nextFrame = true;
    return Engine::TaskOf(job);
}
Task FrameEnd()
{
    JobRef job = Engine::frameEnd.emplace_back(Engine::NewWait());
    job->nextFrame = true;
    return Engine::TaskOf(job);
}

Finally::~Finally()
{
    Guarded(_action);
}

// ---------------------------------------------------------------- Object.h, Threads.h, Voice.h

void detail::ThrowGone(std::string_view kind)
{
    throw std::runtime_error("used a " + std::string(kind) + " that is gone");
}

Object::Object() : _life(std::make_shared<Engine::Life>()) {}

Object::~Object()
{
    // Set before the stop, so that tasks begun for this object meanwhile are stopped by Own.
    _life->over = true;
    Engine::StopAll(*this);
}

static Task RunLater(Object&, float seconds, std::function<void()> action)
{
    co_await Seconds(seconds);
    action();
}

static Task RunAgain(Object&, float seconds, std::function<void()> action)
{
    for (;;)
    {
        co_await Seconds(seconds);
        // An exception that is logged here doesn't end the repetition.
        Guarded(action);
    }
}

Task Object::After(float seconds, std::function<void()> action)
{
    return RunLater(*this, seconds, std::move(action));
}

Task Object::Every(float seconds, std::function<void()> action)
{
    return RunAgain(*this, seconds, std::move(action));
}

Task Object::Animate(float seconds, std::function<void(float)> step, Ease ease)
{
    return Engine::Animate(*this, nullptr, seconds, std::move(step), std::move(ease));
}

void Object::StopTasks()
{
    Engine::StopAll(*this);
}

void Object::FinishTasks()
{
    // Finishing can add or remove jobs, hence the copy. Finish ignores the null of an expired
    // reference.
    for (const auto& job : std::vector(Engine::LifeOf(*this).jobs))
        Engine::Finish(job.lock());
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

bool OnMainThread()
{
    return true;
}

void PostToMain(std::function<void()> action)
{
    // With 0 seconds WaitIn falls back to NextFrame, so the action doesn't run within this call.
    RunAfter(0, std::move(action));
}

Task detail::OnWorker(std::function<void()> work)
{
    co_await NextFrame();
    work();
}

} // namespace engine
