#pragma once

#include "tasks/Tween.h"
#include <map>
#include <optional>

namespace engine
{

// A clock and its timers.
struct Timeline
{
    double now = 0;
    double speed = 1;
    double frameEnd = 0;                                              // its time at the end of this frame
    std::map<std::pair<double, long>, std::shared_ptr<Timer>> timers; // by due time, then by start

    // Real seconds from the next timer to the end of the frame; negative if it isn't due in this frame.
    double TimeAfterNextTimer() const;

    double TimeUntilNextTimer() const; // in real seconds; infinity if there is none
    void FireNextTimer();
};

// The game clock, the real clock, and everything that waits for them or for a frame.
struct Scheduler
{
    Timeline game, real;
    float speed = 1;
    bool isInBackground = false;        // stops game time while the game is hidden
    std::optional<long long> unixStart; // Unix time in ms at the start; nullopt: use the system clock
    long frameNumber = 0;
    float frameSeconds = 0;
    bool isInFrame = false; // within Scene::Frame

    std::vector<std::shared_ptr<Tween>> tweens;           // running
    std::vector<JobRef> thisFrameWaits, nextFrameWaits;   // waits of NextFrame()
    std::vector<JobRef> frameEndWaits, nextFrameEndWaits; // waits of FrameEnd()
    std::vector<Task> orphanedWaits;                      // for signals that were destroyed; to be stopped

    // The steps of a frame, in this order.
    void BeginFrame();
    void Advance(double seconds);
    void CompleteNextFrameWaits();
    bool CompleteFrameEndWaits(); // false if there were none
    bool StopOrphanedWaits();     // false if there were none

    void End();

private:
    void ApplySpeed();
    void StepTweens();
};

// Never destroyed, as static objects may stop their tasks when the program exits.
Scheduler& TheScheduler();

} // namespace engine
