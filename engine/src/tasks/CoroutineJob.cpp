/*
 * Runs a coroutine as a job: Await lets it go on or suspends it, and OnDependencyEnded resumes or
 * stops it. _isExecuting tells whether the frame is running, and thus whether a stop may destroy
 * it right away.
 */
#include "tasks/CoroutineJob.h"
#include "engine/tree/Component.h"
#include "tasks/Failure.h"
#include "tree/NodePath.h"
#include <algorithm>
#include <cstring>

namespace engine
{

// A coroutine can't be destroyed while it runs; in that case Await destroys it at its next co_await.
void CoroutineJob::OnStopped()
{
    if (!_isExecuting)
        std::exchange(frame, {}).destroy();
}

void CoroutineJob::Return()
{
    // The frame holds a reference to this job, which may be the last one, so another is needed
    // until the end.
    JobRef self = shared_from_this();
    std::exchange(frame, {}).destroy();
    // Has no effect if the job was stopped while the coroutine ran to its end; it stays Stopped.
    Complete();
}

void CoroutineJob::Fail()
{
    auto* component = dynamic_cast<Component*>(Owner());
    failure = Failure::FromCurrentException((component ? PathOf(component->node) + ": " : "") + Name());
}

bool CoroutineJob::Await(const JobRef& dependency)
{
    // An independent job goes on after a stopped dependency; a dependent one stops with it.
    bool mustStop = state == Stopped || (isDependent && dependency && dependency->state == Stopped);
    if (!mustStop && (!dependency || dependency->state != Running))
        return false;

    JobRef self = shared_from_this();
    _isExecuting = false;
    if (state == Stopped)
        OnStopped();
    else if (mustStop)
        Stop();
    else
        WaitFor(dependency);
    return true;
}

void CoroutineJob::OnDependencyEnded(Job& dependency)
{
    if (dependency.state == Stopped && isDependent)
        return Stop();
    // Set before resuming, so that a stop from within the coroutine leaves the frame alone.
    _isExecuting = true;
    frame.resume();
}

// Shortens the compiler's "Future<int> game::Shop::Buy(int)" to "game::Shop::Buy". The return type may have
// parentheses, too: "Future<decltype(work())> engine::RunOnWorker(Work)".
std::string CoroutineJob::Name() const
{
    std::string name = function;
    if (size_t unnamed = name.find("(anonymous namespace)::"); unnamed != std::string::npos)
        name.erase(unnamed, std::strlen("(anonymous namespace)::"));
    auto parameters = std::ranges::find_if(name, [depth = 0](char letter) mutable {
        depth += (letter == '<') - (letter == '>');
        return letter == '(' && depth == 0;
    });
    name.erase(parameters, name.end());
    return name.substr(name.rfind(' ') + 1);
}

} // namespace engine
