#pragma once

#include "engine/core/Task.h"

namespace sdk
{

// Calls its handler when some real time has passed, once or again and again. It ends with its variable.
class UniTimer
{
public:
    static UniTimer Delayed(double seconds, std::function<void()> elapsed);
    static UniTimer Periodic(double seconds, std::function<void()> elapsed);
    UniTimer(UniTimer&&) = default;
    UniTimer& operator=(UniTimer&& next);
    ~UniTimer();

    void Start();   // once it has called its handler for the only time, it can be started again
    void Dispose(); // for good
    bool IsActive() const;

private:
    struct State;
    explicit UniTimer(std::shared_ptr<State> state) : _state(std::move(state)) {}
    static engine::Task Run(std::shared_ptr<State> timer);

    std::shared_ptr<State> _state;
};

} // namespace sdk
