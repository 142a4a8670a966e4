#include "tasks/Timer.h"
#include "Engine.h"
#include "engine/tree/Scene.h"
#include "tasks/Failure.h"
#include "tasks/Scheduler.h"

namespace engine
{

void Timer::Schedule(double seconds)
{
    static long count = 0; // tie-breaker: timers due at the same time end in the order of their start
    _due = {_timeline.now + seconds, ++count};
    _timeline.timers[_due] = std::static_pointer_cast<Timer>(shared_from_this());
}

double Timer::Remaining() const
{
    return _due.first - _timeline.now;
}

void Timer::OnEnded()
{
    _timeline.timers.erase(_due);
}

bool Timer::TryFinishNow()
{
    _timeline.timers.erase(_due);
    OnDue();
    return true;
}

// ---------------------------------------------------------------- Task.h, Scene.h

// The job of NextFrame and FrameEnd. Finish ends it at once, without waiting for the frame.
struct FrameWait : Job
{
    bool TryFinishNow() override
    {
        Complete();
        return true;
    }
};

Task NextFrame()
{
    return Engine::TaskOf(TheScheduler().nextFrameWaits.emplace_back(std::make_shared<FrameWait>()));
}

Task FrameEnd()
{
    return Engine::TaskOf(TheScheduler().frameEndWaits.emplace_back(std::make_shared<FrameWait>()));
}

static Task StartTimer(Timeline& timeline, float seconds)
{
    if (!(timeline.now + seconds > timeline.now))
        return NextFrame();
    auto timer = std::make_shared<Timer>(timeline);
    timer->Schedule(seconds);
    return Engine::TaskOf(timer);
}

Task Seconds(float seconds)
{
    return StartTimer(TheScheduler().game, seconds);
}

Task RealSeconds(float seconds)
{
    return StartTimer(TheScheduler().real, seconds);
}

static Task RunAfter(float seconds, std::function<void()> action)
{
    co_await Seconds(seconds);
    RunGuarded("Scene::After", action);
}

Task Scene::After(float seconds, std::function<void()> action)
{
    return RunAfter(seconds, std::move(action));
}

} // namespace engine
