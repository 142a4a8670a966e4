#include "Engine.h"

namespace engine
{

using detail::Guarded;

void detail::ThrowGone(std::string_view kind)
{
    throw std::runtime_error("used a " + std::string(kind) + " that is gone");
}

Object::Object() : _life(std::make_shared<Engine::Life>()) {}

Object::~Object()
{
    _life->over = true;
    Engine::StopAll(*this);
}

void Engine::Own(Object& owner, const JobRef& job)
{
    Life& life = LifeOf(owner);
    std::erase_if(life.jobs, [](const auto& job) { return job.expired(); });
    life.jobs.push_back(job);
    if (!dynamic_cast<Service*>(&owner))
        job->owned = true, job->lasting = false;
    if (life.over || life.marked)
        Stop(job);
}

void Engine::StopAll(Object& owner)
{
    for (const auto& job : std::exchange(LifeOf(owner).jobs, {}))
        Stop(job.lock());
}

void Object::StopTasks()
{
    Engine::StopAll(*this);
}

void Object::FinishTasks()
{
    for (const auto& job : std::vector(Engine::LifeOf(*this).jobs))
        Engine::Finish(job.lock());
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

} // namespace engine
