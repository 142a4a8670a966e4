#pragma once

#include "tasks/Change.h"
#include <map>
#include <optional>

namespace engine
{

// A clock, and the waits that it ends, in the order in which they are due.
struct Timeline
{
    double now = 0;
    double speed = 1;
    double frameEnd = 0; // its time at the end of this frame
    std::map<std::pair<double, long>, std::shared_ptr<Wait>> due;

    double RoomAfterNext() const; // real seconds from the next due wait to the end of the frame; none: -1
    double UntilNext() const;     // real seconds from now to the next due wait
    void EndNext();
};

// The scene's time.
struct Time
{
    Timeline game, real;
    float speed = 1;
    bool standsStill = false;           // the game time, while the game is hidden
    std::optional<long long> unixStart; // in ms, when the real clock was 0; none: the machine's own
    long frameNumber = 0;
    float frameSeconds = 0;
    bool isPassing = false; // a frame

    std::vector<std::shared_ptr<Change>> changes; // under way
    std::vector<JobRef> thisFrame, nextFrame;     // wait for the frame to begin: NextFrame
    std::vector<JobRef> frameEnd, nextFrameEnd;   // wait for the frame to end: FrameEnd
    std::vector<Task> orphans;                    // the signals that they wait for are gone

    // The stages of a frame, in their order.
    void BeginFrame();
    void Pass(double seconds);
    void EndWaitsForFrame();
    bool EndWaitsForEnd(); // false when there were none, here and below
    bool StopOrphans();

    void End();

private:
    void KeepSpeed();
    void StepChanges();
};

// It is never destroyed: static objects may stop their tasks after everything else has gone.
Time& TheTime();

} // namespace engine
