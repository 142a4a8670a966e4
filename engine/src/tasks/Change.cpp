/*
 * Animates a value by calling a step function with eased progress. Run gives the job to its owner
 * and starts it; Start shows progress 0, Step shows the share of time that has passed, and Due
 * shows 1 and closes the job.
 */
#include "tasks/Change.h"
#include "Engine.h"
#include "tasks/Failure.h"
#include "tasks/Time.h"

namespace engine
{

Change::Change(Object& owner, const void* member, float seconds, std::function<void(float)> step, Ease ease)
    : Wait(TheTime().game), _owner(owner), _member(member), _seconds(seconds), _step(std::move(step)),
      _ease(std::move(ease))
{
}

Task Change::Run(Object& owner, const void* member, float seconds, std::function<void(float)> step, Ease ease)
{
    auto change = std::make_shared<Change>(owner, member, seconds, std::move(step), std::move(ease));
    change->BelongTo(&owner);
    change->owned = true; // also of a service: it stops with the last task that waits for it
    if (change->state == Running)
        change->Start();
    return Engine::TaskOf(change);
}

void Change::Start()
{
    // The negated test also catches a NaN duration, which ends at once like zero or a negative
    // one.
    if (!(_seconds > 0))
        return Due();
    Show(0);
    if (state != Running) // its first step has stopped it
        return;
    TheTime().changes.push_back(std::static_pointer_cast<Change>(shared_from_this()));
    Begin(_seconds);
}

void Change::Step()
{
    // With Left() at 0.5 of 2 seconds, the ease gets 0.75.
    if (state == Running && !Rests())
        Show(float(1 - Left() / _seconds));
}

void Change::Due()
{
    Show(1);
    Close();
}

void Change::Show(float part)
{
    Guarded(_owner, " (change)", [&] { _step(_ease(part)); });
}

void Change::StopOn(Object& owner, const void* member)
{
    for (const JobRef& job : JobsOf(owner))
        if (auto* change = dynamic_cast<Change*>(job.get()); change && change->_member == member)
        {
            // Brings the value up to this moment before the stop freezes it.
            change->Step();
            change->Stop();
        }
}

} // namespace engine
