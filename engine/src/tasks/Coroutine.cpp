#include "Engine.h"
#include "engine/core/Finally.h"
#include "engine/core/Future.h"
#include "engine/core/Threads.h"
#include "tasks/Failure.h"
#include "tasks/Flow.h"

// The promise and awaiter functions that the compiler calls for Task, Future and co_await.
namespace engine
{

static Flow& FlowOf(const JobRef& job)
{
    return static_cast<Flow&>(*job);
}

detail::Promise::Promise(Object* owner) : job(std::make_shared<Flow>())
{
    if (!OnMainThread())
        throw std::logic_error("a task can only begin on the main thread: see PostToMain");
    job->BelongTo(owner);
}

void detail::Promise::Begin(std::coroutine_handle<> frame)
{
    FlowOf(job).frame = frame;
}

void detail::Promise::NameAfter(const char* function)
{
    FlowOf(job).function = function;
}

void detail::Promise::unhandled_exception()
{
    FlowOf(job).Fail();
}

void detail::Promise::Return() noexcept
{
    FlowOf(job).Return();
}

bool detail::Awaiting::Suspend(std::shared_ptr<Job> waiter) const
{
    return FlowOf(waiter).Await(Engine::JobOf(task));
}

void detail::Awaiting::await_resume() const
{
    if (const JobRef& job = Engine::JobOf(task); job && job->failure)
        job->failure->Throw();
}

void detail::ThrowWithoutResult()
{
    throw std::runtime_error("what a task waited for was stopped before it had a result");
}

std::shared_ptr<Job> detail::OpenJob()
{
    auto job = std::make_shared<Job>();
    job->owned = false; // runs on without waiters, as a result may still arrive
    return job;
}

void detail::CloseJob(const std::shared_ptr<Job>& job)
{
    job->Close();
}

void detail::FailJob(const std::shared_ptr<Job>& job, std::exception_ptr error)
{
    if (job->state != Job::Running)
        return;
    job->failure = Failure::Handed(std::move(error));
    job->Close();
}

Finally::~Finally()
{
    Guarded("Finally", _action);
}

} // namespace engine
