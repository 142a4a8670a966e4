/*
 * Runs a coroutine as a job that can rest. Await suspends it until another job ends;
 * OnDependencyEnded then stops it, continues it or, during a rest, sets _woken. GoOn resumes a
 * coroutine that has been woken in this way.
 */
#include "tasks/Flow.h"
#include "engine/core/Component.h"
#include "tasks/Failure.h"
#include "tree/Names.h"
#include <algorithm>
#include <cstring>

namespace engine
{

// A coroutine can't be destroyed while it runs; in that case Await destroys it at its next co_await.
void Flow::Halt()
{
    if (!_executing)
        std::exchange(frame, {}).destroy();
}

void Flow::Return()
{
    JobRef self = shared_from_this();
    std::exchange(frame, {}).destroy();
    Close();
}

void Flow::Fail()
{
    auto* component = dynamic_cast<Component*>(Owner());
    failure = Failure::Caught((component ? PathOf(component->node) + ": " : "") + Name());
}

bool Flow::Await(const JobRef& part)
{
    bool ends = state == Stopped || (owned && part && part->state == Stopped);
    // While it rests, it suspends even if there is nothing to wait for, so it gets no further than
    // its next co_await.
    if (!ends && !Rests() && (!part || part->state != Running))
        return false;

    JobRef self = shared_from_this();
    _executing = false;
    // In the last case no running part will call back, so _woken leaves the resuming to GoOn.
    if (state == Stopped)
        Halt();
    else if (ends)
        Stop();
    else if (part && part->state == Running)
        WaitFor(part);
    else
        _woken = true;
    return true;
}

void Flow::OnDependencyEnded(Job& part)
{
    if (part.state == Stopped && owned)
        Stop();
    else if (Rests())
        _woken = true;
    else
        Continue();
}

void Flow::GoOn()
{
    // Cleared before the coroutine runs, as its next co_await may set it again.
    if (std::exchange(_woken, false))
        Continue();
}

void Flow::Continue()
{
    _executing = true;
    frame.resume();
}

// Shortens the compiler's "Future<int> game::Shop::Buy(int)" to "game::Shop::Buy". The return type may have
// parentheses, too: "Future<decltype(work())> engine::RunOnWorker(Work)".
std::string Flow::Name() const
{
    std::string name = function;
    if (size_t unnamed = name.find("(anonymous namespace)::"); unnamed != std::string::npos)
        name.erase(unnamed, std::strlen("(anonymous namespace)::"));
    // Parentheses inside angle brackets have a depth above 0 and are skipped, so the first one at
    // depth 0 opens the parameters.
    auto parameters = std::ranges::find_if(name, [depth = 0](char letter) mutable {
        depth += (letter == '<') - (letter == '>');
        return letter == '(' && depth == 0;
    });
    name.erase(parameters, name.end());
    return name.substr(name.rfind(' ') + 1);
}

} // namespace engine
