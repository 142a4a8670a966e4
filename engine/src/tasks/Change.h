#pragma once

#include "engine/core/Ease.h"
#include "tasks/Wait.h"

namespace engine
{

// Something that goes from one state to another, a step in every frame.
class Change : public Wait
{
public:
    // `member` is the one that it writes, if another change could write that, too.
    static Task Run(Object& owner, const void* member, float seconds, std::function<void(float)> step,
                    Ease ease);

    // Leaves the member where it is by now.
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
