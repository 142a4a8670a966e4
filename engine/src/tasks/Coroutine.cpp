#include "Engine.h"
#include "engine/core/Finally.h"

namespace engine
{

void detail::Guarded(const std::function<void()>& action)
{
    try
    {
        action();
    }
    catch (const std::exception& error)
    {
        Log::Exception(error.what());
    }
}

detail::Promise::Promise() : job(std::make_shared<Job>())
{
    job->executing = true;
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
    auto goOn = [waiter, job = job.get()] {
        if (job->state == Job::Done || waiter->lasting)
            Engine::Continue(waiter);
        else
            Engine::Stop(waiter);
    };
    if (job->state == Job::Stopped)
        return goOn();
    Engine::WaitFor(waiter, job);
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

Finally::~Finally()
{
    detail::Guarded(_action);
}

} // namespace engine
