/*
 * Calls the show, hide, start and frame hooks of components, parents before children. Whether a
 * hook is due is checked right before the call, because an earlier one may have hidden, disabled
 * or destroyed the component. The _visible and _started flags are set first, so a nested pass
 * doesn't call the same hook again.
 */
#include "Engine.h"

namespace engine
{

using detail::Guarded;

void Engine::ShowHooks(Node& node)
{
    ForEach(node, [](Node& below) {
        for (const Part& part : std::vector(TreeOf(below).parts))
        {
            Component& component = *part.component;
            bool visible = below.Visible();
            if (component._visible == visible || Marked(component))
                continue;
            component._visible = visible;
            Guarded([&] { visible ? component.OnShow() : component.OnHide(); });
        }
    });
}

bool Engine::StartHooks()
{
    bool any = false;
    // OnStart may add components to a node whose list was already copied, so passes repeat until
    // one starts nothing.
    for (bool more = true; more; any |= more)
    {
        more = false;
        ForEachComponent(*root, [&](Component& component) {
            if (component._started || !component.enabled || Marked(component) || !component.node.Visible())
                return;
            component._started = more = true;
            Guarded([&] { component.OnStart(); });
        });
    }
    return any;
}

void Engine::FrameHooks(float seconds)
{
    ForEachComponent(*root, [&](Component& component) {
        // A component added during this pass has not started yet and is left out until StartHooks
        // has reached it.
        if (component._started && component.enabled && !Marked(component) && component.node.Visible())
            Guarded([&] { component.OnFrame(seconds); });
    });
}

void Node::Show(bool shown)
{
    if (std::exchange(_tree->shown, shown) != shown)
        Engine::ShowHooks(*this);
}

bool Node::Shown() const
{
    return _tree->shown;
}

bool Node::Visible() const
{
    return _tree->shown && (!_tree->parent || _tree->parent->Visible());
}

} // namespace engine
