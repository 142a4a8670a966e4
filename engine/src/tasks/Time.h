#pragma once

#include "tasks/Change.h"
#include <map>
#include <optional>

namespace engine
{

// A clock and its timer queue, in the order in which the waits are due.
struct Timeline
{
    double now = 0;
    double speed = 1;
    double frameEnd = 0; // its time at the end of this frame
    std::map<std::pair<double, long>, std::shared_ptr<Wait>> due;

    double RoomAfterNext() const; // real seconds from the next due wait to the end of the frame; -1 if none
    double UntilNext() const;     // real seconds until the next wait is due; infinity if none
    void EndNext();
};

// The game clock, the real clock, and everything that waits for them or for a frame.
struct Time
{
    Timeline game, real;
    float speed = 1;
    bool standsStill = false;           // stops game time while the game is hidden
    std::optional<long long> unixStart; // Unix time in ms at Real() == 0; nullopt: use the system clock
    long frameNumber = 0;
    float frameSeconds = 0;
    bool isPassing = false; // within Scene::Frame

    std::vector<std::shared_ptr<Change>> changes; // running
    std::vector<JobRef> thisFrame, nextFrame;     // waits of NextFrame()
    std::vector<JobRef> frameEnd, nextFrameEnd;   // waits of FrameEnd()
    std::vector<Task> orphans;                    // waits for signals that were destroyed, to be stopped

    // The steps of a frame, in this order.
    void BeginFrame();
    void Pass(double seconds);
    void EndWaitsForFrame();
    bool EndWaitsForEnd(); // false if there were none
    bool StopOrphans();    // false if there were none

    void End();

private:
    void KeepSpeed();
    void StepChanges();
};

// Never destroyed, as static objects may stop their tasks when the program exits.
Time& TheTime();

} // namespace engine
