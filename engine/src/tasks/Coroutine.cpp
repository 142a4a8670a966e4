/*
 * Connects C++ coroutines with jobs. The promise makes a CoroutineJob for each coroutine and
 * reports its end or exception to it; the awaiter passes a co_await to the waiting job and
 * rethrows the failure of the awaited one.
 */
#include "Engine.h"
#include "engine/tasks/Finally.h"
#include "engine/tasks/Future.h"
#include "engine/tasks/Threads.h"
#include "tasks/CoroutineJob.h"
#include "tasks/Failure.h"

// The promise and awaiter functions that the compiler calls for Task, Future and co_await.
namespace engine
{

static CoroutineJob& AsCoroutineJob(const JobRef& job)
{
    // The cast is unchecked, so pass only jobs that a Promise has made.
    return static_cast<CoroutineJob&>(*job);
}

detail::Promise::Promise(Object* owner) : job(std::make_shared<CoroutineJob>())
{
    if (!IsOnMainThread())
        throw std::logic_error("a task can only begin on the main thread: see PostToMain");
    job->SetOwner(owner);
}

void detail::Promise::Begin(std::coroutine_handle<> frame)
{
    AsCoroutineJob(job).frame = frame;
}

void detail::Promise::SetFunctionName(const char* function)
{
    AsCoroutineJob(job).function = function;
}

void detail::Promise::unhandled_exception()
{
    // The language calls this inside its catch handler, so Fail can still get the current
    // exception.
    AsCoroutineJob(job).Fail();
}

void detail::Promise::Return() noexcept
{
    AsCoroutineJob(job).Return();
}

bool detail::Awaiter::Suspend(std::shared_ptr<Job> waiter) const
{
    return AsCoroutineJob(waiter).Await(Engine::JobOf(task));
}

void detail::Awaiter::await_resume() const
{
    if (const JobRef& job = Engine::JobOf(task); job && job->failure)
        job->failure->Rethrow();
}

void detail::ThrowWithoutResult()
{
    throw std::runtime_error("what a task waited for was stopped before it had a result");
}

std::shared_ptr<Job> detail::MakeResultJob()
{
    auto job = std::make_shared<Job>();
    job->isDependent = false; // runs on without waiters, as a result may still arrive
    return job;
}

void detail::CompleteJob(const std::shared_ptr<Job>& job)
{
    job->Complete();
}

void detail::FailJob(const std::shared_ptr<Job>& job, std::exception_ptr error)
{
    // The first outcome counts: an error that comes after the end is dropped.
    if (job->state != Job::Running)
        return;
    // Has to be set before Complete, which resumes waiters that look for it in await_resume.
    job->failure = Failure::FromError(std::move(error));
    job->Complete();
}

Finally::~Finally()
{
    // An exception that left this destructor would end the program.
    RunGuarded("Finally", _action);
}

} // namespace engine
