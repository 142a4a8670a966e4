#include "tasks/Tween.h"
#include "Engine.h"
#include "tasks/Failure.h"
#include "tasks/Scheduler.h"

namespace engine
{

Tween::Tween(Object& owner, const void* member, float seconds, std::function<void(float)> step, Ease ease)
    : Timer(TheScheduler().game), _owner(owner), _member(member), _seconds(seconds), _step(std::move(step)),
      _ease(std::move(ease))
{
}

Task Tween::Run(Object& owner, const void* member, float seconds, std::function<void(float)> step, Ease ease)
{
    auto tween = std::make_shared<Tween>(owner, member, seconds, std::move(step), std::move(ease));
    tween->SetOwner(&owner);
    tween->isDependent = true; // also of a service: it stops with the last task that waits for it
    if (tween->state == Running)
        tween->Start();
    return Engine::TaskOf(tween);
}

void Tween::Start()
{
    if (!(_seconds > 0))
        return OnDue();
    CallStep(0);
    if (state != Running) // its first step has stopped it
        return;
    TheScheduler().tweens.push_back(std::static_pointer_cast<Tween>(shared_from_this()));
    Schedule(_seconds);
}

void Tween::Step()
{
    if (state == Running)
        CallStep(float(1 - Remaining() / _seconds));
}

void Tween::OnDue()
{
    if (!std::exchange(_isInLastStep, true)) // which may call Finish, and so come here again
        CallStep(1);
    Complete();
}

void Tween::CallStep(float progress)
{
    RunGuarded(_owner, " (animation)", [&] { _step(_ease(progress)); });
}

void Tween::StopMember(Object& owner, const void* member)
{
    for (const JobRef& job : JobsOf(owner))
        if (auto* tween = dynamic_cast<Tween*>(job.get()); tween && tween->_member == member)
        {
            tween->Step();
            tween->Stop();
        }
}

} // namespace engine
