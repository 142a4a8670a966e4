/*
 * Ends objects in three steps: Mark stops the tasks of a branch, Bury calls OnHide and OnDestroy
 * and unlinks the object, and Free deletes it. Destroy queues an object for Clean, which buries
 * the whole queue before it frees anything. DestroyNow buries at once and leaves the freeing to
 * Clean. The marked and over flags keep an object from passing a step twice.
 */
#include "Engine.h"

namespace engine
{

using detail::Guarded;

void Engine::ForEach(Node& node, const std::function<void(Node&)>& action)
{
    action(node);
    // Copied after the action has run, so children that it adds to this node are visited too,
    // while later changes to the list don't disturb the loop.
    for (Node* child : std::vector(TreeOf(node).children))
        ForEach(*child, action);
}

void Engine::ForEachComponent(Node& node, const std::function<void(Component&)>& action)
{
    ForEach(node, [&](Node& below) {
        for (const Part& part : std::vector(TreeOf(below).parts))
            action(*part.component);
    });
}

void Engine::Mark(Object& object)
{
    if (Marked(object))
        return;
    LifeOf(object).marked = true;
    StopAll(object);
    if (auto* node = dynamic_cast<Node*>(&object))
    {
        for (const Part& part : std::vector(TreeOf(*node).parts))
            Mark(*part.component);
        for (Node* child : std::vector(TreeOf(*node).children))
            Mark(*child);
    }
}

void Engine::Bury(Object& object)
{
    // Whatever lies below a buried node is over as well. It must not enter the graves by itself,
    // or it would be deleted twice.
    if (LifeOf(object).over)
        return;
    auto say = [](Component& component) {
        if (std::exchange(component._visible, false))
            Guarded([&] { component.OnHide(); });
        Guarded([&] { component.OnDestroy(); });
        // Mark stopped the tasks earlier, but OnDestroy may have started new ones.
        StopAll(component);
    };
    if (auto* node = dynamic_cast<Node*>(&object))
    {
        ForEachComponent(*node, say);
        ForEachComponent(*node, [](Component& component) { LifeOf(component).over = true; });
        ForEach(*node, [](Node& below) { LifeOf(below).over = true; });
        // Once unlinked, the node is no longer deleted along with its parent.
        if (TreeOf(*node).parent)
            std::erase(TreeOf(*TreeOf(*node).parent).children, node);
    }
    else if (auto* component = dynamic_cast<Component*>(&object))
    {
        say(*component);
        LifeOf(*component).over = true;
        std::erase_if(TreeOf(component->node).parts, [&](Part& part) { return part.component == component; });
    }
    graves.push_back(&object);
}

void Engine::Free(Object* object)
{
    if (auto* node = dynamic_cast<Node*>(object))
    {
        for (Node* child : TreeOf(*node).children)
            Free(child);
        for (const Part& part : TreeOf(*node).parts)
            delete part.component;
    }
    delete object;
}

void Engine::Clean()
{
    // OnDestroy may doom more objects, which land in the emptied queue and are buried in the next
    // round.
    while (!doomed.empty())
        for (Object* object : std::exchange(doomed, {}))
            Bury(*object);
    for (Object* object : std::exchange(graves, {}))
        Free(object);
}

static void Doom(Object& object)
{
    if (Engine::Marked(object))
        return;
    Engine::Mark(object);
    Engine::doomed.push_back(&object);
}

void Component::Destroy()
{
    Doom(*this);
}

void Node::Destroy()
{
    Doom(*this);
}

void Node::DestroyNow()
{
    Engine::Mark(*this);
    Engine::Bury(*this);
}

} // namespace engine
