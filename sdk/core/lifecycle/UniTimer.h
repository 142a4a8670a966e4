#pragma once

#include "engine/tasks/Task.h"

namespace sdk
{

// One-shot or periodic timer in real time, so it runs while the game is paused. Destroying it cancels it.
class UniTimer
{
public:
    static UniTimer Delayed(double seconds, std::function<void()> elapsed);
    static UniTimer Periodic(double seconds, std::function<void()> elapsed);
    UniTimer(UniTimer&&) = default;
    UniTimer& operator=(UniTimer&& next);
    ~UniTimer();

    void Start();   // a one-shot timer can be started again after it has fired
    void Dispose(); // cancels the timer; it can't be started again
    bool IsActive() const;

private:
    struct State;
    explicit UniTimer(std::shared_ptr<State> state) : _state(std::move(state)) {}
    static engine::Task Run(std::shared_ptr<State> timer);

    std::shared_ptr<State> _state;
};

} // namespace sdk
