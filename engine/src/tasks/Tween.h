#pragma once

#include "engine/values/Ease.h"
#include "tasks/Timer.h"

namespace engine
{

// An animation (tween): calls `step` in every frame with the eased progress, from 0 to 1.
class Tween : public Timer
{
public:
    // `member` is the address of the node member that it animates, for StopMember; nullptr if it is none.
    static Task Run(Object& owner, const void* member, float seconds, std::function<void(float)> step,
                    Ease ease);

    // Stops the animation of `member`, which keeps its current value.
    static void StopMember(Object& owner, const void* member);

    Tween(Object& owner, const void* member, float seconds, std::function<void(float)> step, Ease ease);
    void Step();

private:
    void Start();
    void OnDue() override;
    void CallStep(float progress);

    Object& _owner;
    const void* _member;
    float _seconds;
    std::function<void(float)> _step;
    Ease _ease;
    bool _isInLastStep = false;
};

} // namespace engine
