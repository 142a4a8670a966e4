#include "tasks/Time.h"
#include <algorithm>
#include <limits>
#include <tuple>

namespace engine
{

Time& TheTime()
{
    static Time& time = *new Time;
    return time;
}

double Timeline::RoomAfterNext() const
{
    if (due.empty() || speed == 0)
        return -1;
    return (frameEnd - due.begin()->first.first) / speed;
}

double Timeline::UntilNext() const
{
    constexpr double Never = std::numeric_limits<double>::infinity();
    return due.empty() || speed == 0 ? Never : (due.begin()->first.first - now) / speed;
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

// Advances both clocks together, so that all waits end in the order in which they are due, whichever clock
// they use. The tasks that resume may start new waits, stop others, and change the speed.
void Time::Pass(double seconds)
{
    double before = game.now;
    real.frameEnd = real.now + seconds;
    game.frameEnd = game.now + seconds * game.speed;
    for (;;)
    {
        KeepSpeed();
        frameSeconds = float(game.frameEnd - before);
        double inGame = game.RoomAfterNext(), inReal = real.RoomAfterNext(), room = std::max(inGame, inReal);
        if (room < 0)
            break;
        auto [next, other] = inGame == room ? std::tie(game, real) : std::tie(real, game);
        other.now = std::max(other.now, other.frameEnd - room * other.speed);
        next.EndNext();
    }
    game.now = game.frameEnd;
    real.now = real.frameEnd;
    StepChanges();
}

void Time::StepChanges()
{
    std::erase_if(changes, [](const auto& change) { return change->state != Job::Running; });
    for (size_t i = 0, count = changes.size(); i < count; ++i) // a step may add changes
        std::shared_ptr(changes[i])->Step();
}

void Time::EndWaitsForFrame()
{
    for (const JobRef& job : std::exchange(thisFrame, {}))
        job->Close();
}

// A task that waits for FrameEnd again resumes in the next frame. Within this one it could loop forever.
bool Time::EndWaitsForEnd()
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

} // namespace engine
