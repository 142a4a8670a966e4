#include "sdk/core/lifecycle/UniTimer.h"

#include "sdk/core/log/Log.h"
#include <cmath>

namespace sdk
{

struct UniTimer::State
{
    float seconds;
    bool isPeriodic;
    std::function<void()> elapsed;
    bool isDisposed = false;
    engine::Task wait; // until it fires next
};

static float WholeMilliseconds(double seconds)
{
    return float(std::nearbyint(seconds * 1000) / 1000); // rounds half to even
}

UniTimer UniTimer::Delayed(double seconds, std::function<void()> elapsed)
{
    return UniTimer(std::make_shared<State>(WholeMilliseconds(seconds), false, std::move(elapsed)));
}

UniTimer UniTimer::Periodic(double seconds, std::function<void()> elapsed)
{
    return UniTimer(std::make_shared<State>(WholeMilliseconds(seconds), true, std::move(elapsed)));
}

UniTimer& UniTimer::operator=(UniTimer&& next)
{
    std::swap(_state, next._state);
    next.Dispose();
    return *this;
}

UniTimer::~UniTimer()
{
    Dispose();
}

void UniTimer::Start()
{
    if (_state->isDisposed)
        Log::D("Timer disposed.");
    else if (IsActive())
        Log::W("Timer already started.");
    else
        Run(_state);
}

void UniTimer::Dispose()
{
    if (!_state)
        return;
    _state->isDisposed = true;
    _state->wait.Stop();
}

bool UniTimer::IsActive() const
{
    return _state->wait.Running();
}

// `timer` keeps the state alive: the handler may start the timer again, or destroy the UniTimer's owner.
engine::Task UniTimer::Run(std::shared_ptr<State> timer)
{
    engine::Task wait = timer->wait = engine::RealSeconds(timer->seconds);
    co_await wait;
    if (!wait.Done())
    {
        Log::D("Timer cancelled!");
        co_return;
    }
    if (timer->isPeriodic)
        Run(timer);
    timer->elapsed();
}

} // namespace sdk
