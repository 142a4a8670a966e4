/*
 * Decides which components get a callback and when, from flags kept in each Part. NotifyVisibility
 * turns changes of node visibility into OnShow and OnHide; start, frame and resize calls then go
 * to parts with that flag set. Those three walk copies of a cached list, which InvalidateParts
 * marks as old. Flags and sizes are stored before the callback runs, so a nested pass doesn't
 * repeat it.
 */
#include "tree/ComponentCallbacks.h"
#include "Engine.h"
#include "engine/tree/Scene.h"
#include "tasks/Failure.h"
#include "tree/Destruction.h"

namespace engine
{

void Engine::Call(Component& component, const Callback& callback)
{
    RunGuarded(component, callback.name, [&] { (component.*callback.call)(); });
}

void Engine::CallFrame(Component& component, float seconds)
{
    RunGuarded(component, "::OnFrame", [&] { component.OnFrame(seconds); });
}

static std::vector<Part*> parts; // cached: all below the root, parents before children
static bool partsAreOld = true;

void InvalidateParts()
{
    partsAreOld = true;
}

// Returns a copy, as a callback may change the tree.
static std::vector<Part*> PartsNow()
{
    if (std::exchange(partsAreOld, false))
        parts = PartsBelow(Scene::Root());
    return parts;
}

// Asks the stored flag and not the node, so that OnStart can't come before OnShow. Callers test
// this right before each call, because an earlier callback may have hidden, disabled or destroyed
// the component.
static bool Runs(const Part& part)
{
    return part.isVisible && part.component->enabled && !IsDestroyed(*part.component);
}

void NotifyVisibility(Node& branch)
{
    for (Part* part : PartsBelow(branch))
    {
        bool isVisible = part->component->node.Visible();
        if (part->isVisible == isVisible || IsDestroyed(*part->component))
            continue;
        part->isVisible = isVisible;
        Engine::Call(*part->component, isVisible ? Engine::OnShow : Engine::OnHide);
    }
}

bool StartComponents()
{
    bool any = false;
    // OnStart may add components. If A adds B, the first pass starts A, the second B, and the
    // third finds nothing and ends the loop.
    for (bool more = true; more; any |= more)
    {
        more = false;
        for (Part* part : PartsNow())
            if (!part->isStarted && Runs(*part))
            {
                part->isStarted = more = true;
                Engine::Call(*part->component, Engine::OnStart);
            }
    }
    return any;
}

void CallComponents(float seconds)
{
    for (Part* part : PartsNow())
        if (part->isStarted && Runs(*part))
            Engine::CallFrame(*part->component, seconds);
}

bool NotifyResized()
{
    bool any = false;
    for (Part* part : PartsNow())
    {
        Vec2 size = part->component->node.Area().Size();
        // The new size is stored only when the first two tests pass, so a change while hidden is
        // reported once the component runs again.
        if (part->isStarted && Runs(*part) && std::exchange(part->size, size) != size)
        {
            Engine::Call(*part->component, Engine::OnResize);
            any = true;
        }
    }
    return any;
}

void Node::Show(bool shown)
{
    if (std::exchange(_tree->shown, shown) != shown)
        NotifyVisibility(*this);
}

bool Node::Shown() const
{
    return _tree->shown;
}

bool Node::Visible() const
{
    // One node that is hidden or still being made hides everything below it.
    for (const Node* node = this; node; node = Engine::TreeOf(*node).parent)
        if (!Engine::TreeOf(*node).shown || Engine::TreeOf(*node).isBeingMade)
            return false;
    return true;
}

} // namespace engine
