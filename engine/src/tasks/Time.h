#pragma once

#include "tasks/Job.h"
#include <map>
#include <optional>

namespace engine
{

struct Wait;
class Change;

// A clock, with all that it ends, in the order in which that is due.
struct Timeline
{
    double now = 0;
    double frameEnd = 0; // up to where this frame lets it run
    double speed = 1;
    std::map<std::pair<double, long>, std::shared_ptr<Wait>> due;

    double LeftAfterNext() const; // real seconds between what is due next and the end of the frame, or -1
    void EndNext();
};

// The scene's time. It is never destroyed: static objects may stop their tasks after everything else has gone.
struct Time
{
    Timeline game, real;
    float speed = 1;
    bool standsStill = false;           // the game, while nobody sees it
    bool isPassing = false;             // a frame
    std::optional<long long> unixStart; // in ms, when the real clock was 0; none: the machine's own
    long frameNumber = 0;
    float frameSeconds = 0;

    std::vector<std::shared_ptr<Change>> changes; // under way
    std::vector<JobRef> thisFrame, nextFrame, frameEnd, nextFrameEnd;
    std::vector<Task> orphans; // the signals that they wait for are gone

    void BeginFrame();
    void Pass(double seconds);
    void EndThisFrame();
    bool EndFrame(); // false when nobody waited
    bool StopOrphans();
    void End();

private:
    void KeepSpeed();
    void StepChanges();
};

Time& TheTime();

// Something that time ends.
struct Wait : Job
{
    explicit Wait(Timeline& timeline) : _timeline(timeline) {}
    void Begin(double seconds);

protected:
    virtual void Due() { Close(); }
    double Left() const { return Rests() ? _left : _due.first - _timeline.now; }

private:
    friend struct Timeline;
    void LetGo() override;
    bool Skip() override;
    void Rest() override;
    void GoOn() override;
    void PutAt(double moment);

    Timeline& _timeline;
    std::pair<double, long> _due;
    double _left = 0; // while it rests
};

} // namespace engine
