#pragma once

#include "engine/core/Ease.h"
#include "tasks/Wait.h"

namespace engine
{

// An animation (tween): calls `step` in every frame with the eased progress, from 0 to 1.
class Change : public Wait
{
public:
    // `member` is the address of the node member that it animates, for StopOn; nullptr if it is none.
    static Task Run(Object& owner, const void* member, float seconds, std::function<void(float)> step,
                    Ease ease);

    // Stops the change of `member`, which keeps its present value.
    static void StopOn(Object& owner, const void* member);

    Change(Object& owner, const void* member, float seconds, std::function<void(float)> step, Ease ease);
    void Step();

private:
    void Start();
    void Due() override;
    void Show(float part);

    Object& _owner;
    const void* _member;
    float _seconds;
    std::function<void(float)> _step;
    Ease _ease;
};

} // namespace engine
