#pragma once

#include "tasks/Job.h"

namespace engine
{

struct Timeline;

// A timer: a job that ends when its time has passed on a timeline.
class Timer : public Job
{
public:
    explicit Timer(Timeline& timeline) : _timeline(timeline) {}
    void Schedule(double seconds);
    virtual void OnDue() { Complete(); }

protected:
    double Remaining() const;

private:
    void OnEnded() override;
    bool TryFinishNow() override;

    Timeline& _timeline;
    std::pair<double, long> _due;
};

} // namespace engine
