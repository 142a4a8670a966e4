/*
 * Ties tasks to the object that owns them. The constructor makes the control block, and the
 * destructor marks it before it stops the jobs. Timers are coroutines that wait for Seconds and
 * then run their action through RunGuarded, while Animate hands its step function to a Tween.
 */
#include "engine/tree/Object.h"
#include "Engine.h"
#include "tasks/Failure.h"
#include "tasks/Tween.h"

namespace engine
{

Object::Object() : _life(std::make_shared<Life>(*this)) {}

Object::~Object()
{
    // Both flags are set before StopTasks, so code that runs while the jobs stop already finds the
    // object marked as gone.
    _life->isDestroyed = _life->isGone = true;
    StopTasks();
}

void detail::ThrowGone(std::string_view kind)
{
    throw std::runtime_error("used a " + std::string(kind) + " that is gone");
}

void Object::StopTasks()
{
    for (const JobRef& job : JobsOf(*this))
        job->Stop();
}

void Object::FinishTasks()
{
    for (const JobRef& job : JobsOf(*this))
        job->Finish();
}

// ---------------------------------------------------------------- timers

static Task RunAfter(Object& owner, float seconds, std::function<void()> action)
{
    co_await Seconds(seconds);
    RunGuarded(owner, " (timer)", action);
}

static Task RunEvery(Object& owner, float seconds, std::function<void()> action)
{
    for (;;)
    {
        co_await Seconds(seconds);
        RunGuarded(owner, " (timer)", action);
    }
}

Task Object::After(float seconds, std::function<void()> action)
{
    return RunAfter(*this, seconds, std::move(action));
}

Task Object::Every(float seconds, std::function<void()> action)
{
    Task timer = RunEvery(*this, seconds, std::move(action));
    // RunEvery loops without an exit, so its job is marked as one that doesn't end by itself.
    Engine::JobOf(timer)->isEndless = true;
    return timer;
}

Task Object::Animate(float seconds, std::function<void(float)> step, Ease ease)
{
    return Tween::Run(*this, nullptr, seconds, std::move(step), std::move(ease));
}

} // namespace engine
