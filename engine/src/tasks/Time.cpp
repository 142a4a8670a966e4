#include "tasks/Time.h"
#include "engine/core/Scene.h"
#include "tasks/Change.h"
#include <algorithm>
#include <limits>

namespace engine
{

Time& TheTime()
{
    static Time& time = *new Time;
    return time;
}

double Timeline::LeftAfterNext() const
{
    double next = due.empty() ? frameEnd + 1 : due.begin()->first.first;
    return next <= frameEnd && speed > 0 ? (frameEnd - next) / speed : -1;
}

void Timeline::EndNext()
{
    auto next = due.extract(due.begin());
    now = std::max(now, next.key().first);
    next.mapped()->Due();
}

void Time::KeepSpeed()
{
    double wanted = standsStill ? 0 : speed;
    if (std::exchange(game.speed, wanted) != wanted)
        game.frameEnd = game.now + (real.frameEnd - real.now) * wanted;
}

void Time::BeginFrame()
{
    ++frameNumber;
    thisFrame = std::exchange(nextFrame, {});
    std::ranges::move(std::exchange(nextFrameEnd, {}), std::back_inserter(frameEnd));
}

// Both clocks run side by side, so that all ends in the order in which it is due, whichever of them it goes by.
// What ends may begin new waits, end others, and change the speed.
void Time::Pass(double seconds)
{
    double before = game.now;
    real.frameEnd = real.now + seconds;
    game.frameEnd = game.now + seconds * game.speed;
    for (;;)
    {
        KeepSpeed();
        double gameLeft = game.LeftAfterNext(), realLeft = real.LeftAfterNext();
        if (gameLeft < 0 && realLeft < 0)
            break;
        bool isGame = gameLeft >= realLeft;
        Timeline& other = isGame ? real : game;
        other.now = std::max(other.now, other.frameEnd - std::max(gameLeft, realLeft) * other.speed);
        (isGame ? game : real).EndNext();
    }
    game.now = game.frameEnd;
    real.now = real.frameEnd;
    frameSeconds = float(game.now - before);

    StepChanges();
}

void Time::StepChanges()
{
    std::erase_if(changes, [](const auto& change) { return change->state != Job::Running; });
    for (size_t i = 0, count = changes.size(); i < count; ++i) // a step may begin others
        std::shared_ptr(changes[i])->Step();
}

void Time::EndThisFrame()
{
    for (const JobRef& job : std::exchange(thisFrame, {}))
        job->Close();
}

// Who then waits for the end of a frame once more means the next one: that may go on for ever.
bool Time::EndFrame()
{
    std::vector<JobRef> ended = std::exchange(frameEnd, {});
    for (const JobRef& job : ended)
        job->Close();
    std::ranges::move(std::exchange(frameEnd, {}), std::back_inserter(nextFrameEnd));
    return !ended.empty();
}

void Time::End()
{
    for (Timeline* timeline : {&game, &real})
        for (auto& [moment, wait] : std::exchange(timeline->due, {}))
            wait->Stop();
    for (auto* waits : {&thisFrame, &nextFrame, &frameEnd, &nextFrameEnd})
        for (const JobRef& wait : std::exchange(*waits, {}))
            wait->Stop();
    StopOrphans();
    *this = {};
}

bool Time::StopOrphans()
{
    std::vector<Task> stopped = std::exchange(orphans, {});
    for (Task& wait : stopped)
        wait.Stop();
    return !stopped.empty();
}

void Wait::Begin(double seconds)
{
    PutAt(_timeline.now + seconds);
}

void Wait::PutAt(double moment)
{
    static long count = 0; // what is due at one moment ends in the order in which it began
    _due = {moment, ++count};
    _timeline.due[_due] = std::static_pointer_cast<Wait>(shared_from_this());
}

void Wait::LetGo()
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
    _left = _due.first - _timeline.now;
    _timeline.due.erase(_due);
    PutAt(std::numeric_limits<double>::infinity());
}

void Wait::GoOn()
{
    _timeline.due.erase(_due);
    Begin(_left);
}

} // namespace engine
