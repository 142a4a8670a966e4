/*
 * Moves the game clock and the real clock through a frame and completes the jobs that wait for a
 * time, the next frame or the end of a frame. The timers of a clock are sorted by due time and
 * then by start, so the first entry is the next to fire. Lists of waits are swapped out before
 * their jobs are completed or stopped, because a task that resumes may add new waits.
 */
#include "tasks/Scheduler.h"
#include <algorithm>
#include <limits>
#include <tuple>

namespace engine
{

Scheduler& TheScheduler()
{
    static Scheduler& scheduler = *new Scheduler;
    return scheduler;
}

double Timeline::TimeAfterNextTimer() const
{
    if (timers.empty() || speed == 0)
        return -1;
    // With frameEnd 10, a timer due at 9 and speed 2, this gives 0.5 real seconds. A timer due
    // exactly at frameEnd gives 0 and still fires in this frame.
    return (frameEnd - timers.begin()->first.first) / speed;
}

double Timeline::TimeUntilNextTimer() const
{
    constexpr double Never = std::numeric_limits<double>::infinity();
    return timers.empty() || speed == 0 ? Never : (timers.begin()->first.first - now) / speed;
}

void Timeline::FireNextTimer()
{
    // Taken out of the map before OnDue runs, as that may start or stop timers.
    auto next = timers.extract(timers.begin());
    // The clock doesn't go back if the timer was due before now.
    now = std::max(now, next.key().first);
    next.mapped()->OnDue();
}

void Scheduler::ApplySpeed()
{
    double newSpeed = isInBackground ? 0 : speed;
    // Only the rest of the frame is rescaled: with 0.1 real seconds left and a new speed of 2, the
    // game clock ends 0.2 after its present time.
    if (std::exchange(game.speed, newSpeed) != newSpeed)
        game.frameEnd = game.now + (real.frameEnd - real.now) * newSpeed;
}

void Scheduler::BeginFrame()
{
    ++frameNumber;
    thisFrameWaits = std::exchange(nextFrameWaits, {});
    std::ranges::move(std::exchange(nextFrameEndWaits, {}), std::back_inserter(frameEndWaits));
}

// Advances both clocks together, so that all timers end in the order in which they are due, whichever clock
// they use. The tasks that resume may start new timers, stop others, and change the speed.
void Scheduler::Advance(double seconds)
{
    double before = game.now;
    real.frameEnd = real.now + seconds;
    game.frameEnd = game.now + seconds * game.speed;
    for (;;)
    {
        ApplySpeed();
        frameSeconds = float(game.frameEnd - before);
        double inGame = game.TimeAfterNextTimer(), inReal = real.TimeAfterNextTimer(),
               timeLeft = std::max(inGame, inReal);
        if (timeLeft < 0)
            break;
        // More time left means an earlier due time. If both are equal, the game clock goes first.
        auto [next, other] = inGame == timeLeft ? std::tie(game, real) : std::tie(real, game);
        // Brings the other clock to the same moment: with 0.04 real seconds left and speed 0.5, it
        // moves to 0.02 before its own frameEnd.
        other.now = std::max(other.now, other.frameEnd - timeLeft * other.speed);
        next.FireNextTimer();
    }
    game.now = game.frameEnd;
    real.now = real.frameEnd;
    StepTweens();
}

void Scheduler::StepTweens()
{
    std::erase_if(tweens, [](const auto& tween) { return tween->state != Job::Running; });
    // The count is taken first, so tweens added by a step wait for the next call. The copied
    // pointer keeps the tween alive if the vector grows during Step.
    for (size_t i = 0, count = tweens.size(); i < count; ++i) // a step may start others
        std::shared_ptr(tweens[i])->Step();
}

void Scheduler::CompleteNextFrameWaits()
{
    for (const JobRef& job : std::exchange(thisFrameWaits, {}))
        job->Complete();
}

// A task that waits for FrameEnd again resumes in the next frame. Within this one it could loop forever.
bool Scheduler::CompleteFrameEndWaits()
{
    std::vector<JobRef> ended = std::exchange(frameEndWaits, {});
    for (const JobRef& job : ended)
        job->Complete();
    std::ranges::move(std::exchange(frameEndWaits, {}), std::back_inserter(nextFrameEndWaits));
    return !ended.empty();
}

void Scheduler::End()
{
    for (Timeline* timeline : {&game, &real})
        for (auto& [moment, wait] : std::exchange(timeline->timers, {}))
            wait->Stop();
    for (auto* waits : {&thisFrameWaits, &nextFrameWaits, &frameEndWaits, &nextFrameEndWaits})
        for (const JobRef& wait : std::exchange(*waits, {}))
            wait->Stop();
    StopOrphanedWaits();
    *this = {};
}

bool Scheduler::StopOrphanedWaits()
{
    std::vector<Task> stopped = std::exchange(orphanedWaits, {});
    for (Task& wait : stopped)
        wait.Stop();
    return !stopped.empty();
}

} // namespace engine
