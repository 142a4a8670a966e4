/*
 * Starts what tasks can wait for: seconds on the game or real timeline, or a frame. The returned
 * Task and the timeline or frame list refer to the same job, and Scene::After runs its action
 * behind such a wait.
 */
#include "Engine.h"
#include "engine/core/Scene.h"
#include "tasks/Failure.h"
#include "tasks/Time.h"

namespace engine
{

static Task In(Timeline& timeline, float seconds)
{
    // Zero, negative or NaN seconds still wait for the next frame.
    if (!(timeline.now + seconds > timeline.now))
        return NextFrame();
    auto wait = std::make_shared<Wait>(timeline);
    wait->Begin(seconds);
    return Engine::TaskOf(wait);
}

Task Seconds(float seconds)
{
    return In(TheTime().game, seconds);
}
Task RealSeconds(float seconds)
{
    return In(TheTime().real, seconds);
}

static Task RunAfter(float seconds, std::function<void()> action)
{
    // The coroutine has its own copy of the action, so it is still there after the wait.
    co_await Seconds(seconds);
    Guarded("Scene::After", action);
}

Task Scene::After(float seconds, std::function<void()> action)
{
    return RunAfter(seconds, std::move(action));
}

// Finishing does not wait for frames.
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

} // namespace engine
