#pragma once

#include "tasks/Job.h"

namespace engine
{

struct Timeline;

// A timer: a job that ends when its time has passed on a timeline.
class Wait : public Job
{
public:
    explicit Wait(Timeline& timeline) : _timeline(timeline) {}
    void Begin(double seconds);
    virtual void Due() { Close(); }

protected:
    double Left() const;

private:
    void OnEnded() override;
    bool Skip() override;
    void Rest() override;
    void GoOn() override;
    void PutAt(double moment);

    Timeline& _timeline;
    std::pair<double, long> _due;
    double _left = 0; // remaining seconds, while it is paused
};

} // namespace engine
