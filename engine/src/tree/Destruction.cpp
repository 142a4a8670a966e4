/*
 * Takes objects out of the tree in three steps: mark, finish and free. Destroy marks a whole
 * branch and queues its top; DeleteDestroyed later finishes it, which calls OnDestroy and detaches
 * it, and then frees it. DestroyNow marks and finishes at once but leaves the freeing to
 * DeleteDestroyed. Pointers held by loops that are still running therefore outlast the callbacks.
 */
#include "tree/Destruction.h"
#include "Engine.h"
#include "engine/tree/Scene.h"
#include "tasks/Scheduler.h"
#include "tree/ComponentCallbacks.h"
#include <algorithm>

namespace engine
{

static std::vector<Ref<Object>> destroyed; // OnDestroy is still to be called
static std::vector<Node*> goneNodes;       // to be deleted, with all below them
static std::vector<std::unique_ptr<Part>> goneParts;

bool IsDestroyed(const Object& object)
{
    return Engine::LifeOf(object).isDestroyed;
}

static std::vector<Object*> WithAllBelow(Object& object)
{
    auto* top = dynamic_cast<Node*>(&object);
    if (!top)
        return {&object};
    std::vector<Object*> all;
    for (Node* node : BranchOf(*top))
    {
        all.push_back(node);
        for (const auto& part : Engine::TreeOf(*node).parts)
            all.push_back(part->component);
    }
    return all;
}

// Marks all objects before it stops their tasks: that may run code of the game (Finally), which must not
// start new tasks on them.
void MarkDestroyed(Object& object)
{
    std::vector<Object*> all = WithAllBelow(object);
    for (Object* each : all)
        Engine::LifeOf(*each).isDestroyed = true;
    for (Object* each : all)
        each->StopTasks();
}

static void CallOnDestroy(Part& part)
{
    // A component can be reached both by its own destruction and by that of a node above it; the
    // flag lets OnDestroy run once.
    if (std::exchange(Engine::LifeOf(*part.component).onDestroyCalled, true))
        return;
    // NotifyVisibility skips destroyed components, so a visible one gets its last OnHide here.
    if (std::exchange(part.isVisible, false))
        Engine::Call(*part.component, Engine::OnHide);
    Engine::Call(*part.component, Engine::OnDestroy);
}

static void Detach(Node& node)
{
    if (Node* parent = Engine::TreeOf(node).parent)
        std::erase(Engine::TreeOf(*parent).children, &node);
    goneNodes.push_back(&node);
}

static void Detach(Component& component)
{
    auto& parts = Engine::TreeOf(component.node).parts;
    auto part = std::ranges::find(parts, &component, [](const auto& part) { return part->component; });
    // The Part is moved and not deleted, as a loop over parts may still hold its address.
    goneParts.push_back(std::move(*part));
    parts.erase(part);
}

void FinishDestruction(Object& object)
{
    auto* node = dynamic_cast<Node*>(&object);
    auto* component = dynamic_cast<Component*>(&object);
    // isGone covers an object that went with a node above it, or one that was queued by Destroy
    // and then finished by DestroyNow. For a node, onDestroyCalled also stops an OnDestroy that
    // calls DestroyNow on the same node from starting over.
    if (Engine::LifeOf(object).isGone ||
        (node && std::exchange(Engine::LifeOf(object).onDestroyCalled, true)))
        return;
    for (Part* part : PartsBelow(node ? *node : component->node))
        if (node || part->component == component)
            CallOnDestroy(*part);
    for (Object* each : WithAllBelow(object)) // includes what OnDestroy has added
        Engine::LifeOf(*each).isDestroyed = Engine::LifeOf(*each).isGone = true;
    node ? Detach(*node) : Detach(*component);
    InvalidateParts();
}

void FreeBranch(Node* node)
{
    // Components are freed before their node, to which they hold a reference. The list of the top
    // node's parent isn't touched, so the top must have been detached before if that parent lives
    // on.
    for (Node* child : Engine::TreeOf(*node).children)
        FreeBranch(child);
    for (const auto& part : Engine::TreeOf(*node).parts)
        Engine::Free(part->component);
    Engine::Free(node);
}

bool DeleteDestroyed()
{
    bool any = false;
    // Goes round again because OnDestroy may destroy further objects or finish them with
    // DestroyNow.
    while (!destroyed.empty() || !goneNodes.empty() || !goneParts.empty() ||
           TheScheduler().StopOrphanedWaits())
    {
        any = true;
        // The queue is swapped for an empty one, so callbacks can add to it during the loop. Their
        // entries wait for the next round.
        for (const Ref<Object>& object : std::exchange(destroyed, {}))
            if (object)
                FinishDestruction(*object);
        // Single components go before the nodes, since the node of one may be among those freed
        // next.
        for (const auto& part : std::exchange(goneParts, {}))
            Engine::Free(part->component);
        for (Node* node : std::exchange(goneNodes, {}))
            FreeBranch(node);
    }
    return any;
}

static void Destroy(Object& object)
{
    // Destroying something twice, or something below a destroyed node, does nothing, so an object
    // is queued only once.
    if (IsDestroyed(object))
        return;
    MarkDestroyed(object);
    destroyed.push_back(object);
}

static void ThrowIfRoot(const Node& node)
{
    if (!Engine::TreeOf(node).parent)
        throw std::logic_error("the root node can't be destroyed");
}

void Component::Destroy()
{
    engine::Destroy(*this);
}

void Node::Destroy()
{
    ThrowIfRoot(*this);
    engine::Destroy(*this);
}

void Node::DestroyNow()
{
    ThrowIfRoot(*this);
    MarkDestroyed(*this);
    FinishDestruction(*this);
}

} // namespace engine
