/*
 * Lets jobs end after some time on the game or real timeline, or with a frame. A Wait enters
 * itself in its timeline through PutAt, and _due stays its key there, so the old entry must be
 * erased before _due changes. OnEnded takes an ended wait out again.
 */
#include "tasks/Wait.h"
#include "Engine.h"
#include "engine/core/Scene.h"
#include "tasks/Failure.h"
#include "tasks/Time.h"
#include <limits>

namespace engine
{

void Wait::Begin(double seconds)
{
    PutAt(_timeline.now + seconds);
}

void Wait::PutAt(double moment)
{
    static long count = 0; // tie-breaker: waits due at the same moment end in the order of their start
    _due = {moment, ++count};
    _timeline.due[_due] = std::static_pointer_cast<Wait>(shared_from_this());
}

double Wait::Left() const
{
    // A resting wait is due at infinity, so only the saved seconds tell what is left.
    return Rests() ? _left : _due.first - _timeline.now;
}

void Wait::OnEnded()
{
    _timeline.due.erase(_due);
}

bool Wait::Skip()
{
    _timeline.due.erase(_due);
    Due();
    return true;
}

void Wait::Rest()
{
    // Taken first, as PutAt overwrites _due. A wait due at 12 that rests at 10 keeps 2 seconds; if
    // it goes on at 30, it is due at 32.
    _left = _due.first - _timeline.now;
    _timeline.due.erase(_due);
    // The timeline goes on holding the job, but at a moment that never comes.
    PutAt(std::numeric_limits<double>::infinity());
}

void Wait::GoOn()
{
    _timeline.due.erase(_due);
    Begin(_left);
}

// ---------------------------------------------------------------- Task.h, Scene.h

// The job of NextFrame and FrameEnd. Finish ends it at once, without waiting for the frame.
struct FrameWait : Job
{
    bool Skip() override
    {
        Close();
        return true;
    }
};

Task NextFrame()
{
    return Engine::TaskOf(TheTime().nextFrame.emplace_back(std::make_shared<FrameWait>()));
}

Task FrameEnd()
{
    return Engine::TaskOf(TheTime().frameEnd.emplace_back(std::make_shared<FrameWait>()));
}

static Task WaitOn(Timeline& timeline, float seconds)
{
    // Also true for zero, negative and NaN seconds, and for a time too small to change the sum.
    if (!(timeline.now + seconds > timeline.now))
        return NextFrame();
    auto wait = std::make_shared<Wait>(timeline);
    wait->Begin(seconds);
    return Engine::TaskOf(wait);
}

Task Seconds(float seconds)
{
    return WaitOn(TheTime().game, seconds);
}

Task RealSeconds(float seconds)
{
    return WaitOn(TheTime().real, seconds);
}

static Task RunAfter(float seconds, std::function<void()> action)
{
    co_await Seconds(seconds);
    Guarded("Scene::After", action);
}

Task Scene::After(float seconds, std::function<void()> action)
{
    return RunAfter(seconds, std::move(action));
}

} // namespace engine
