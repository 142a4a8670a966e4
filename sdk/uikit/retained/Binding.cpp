/*
 * Ties nodes to a model's values and commands until Clear stops the connections, and slides
 * elements in.
 */
#include "sdk/uikit/retained/Binding.h"

namespace sdk
{

void UIToolkitViewBinder::BindShown(Ref<Node> element, Value<bool>& state)
{
    BindState(state, [element](bool isShown) { element->Show(isShown); });
}

void UIToolkitViewBinder::BindCommand(Ref<Node> button, std::function<void()> command)
{
    _bindings.push_back(button->clicked.Connect(this, std::move(command)));
}

void UIToolkitViewBinder::Clear()
{
    for (engine::Listening& bond : _bindings)
        bond.Stop();
    _bindings.clear();
}

Task SlideInFromBottom(Ref<Node> element, float offset, float seconds)
{
    const Vec2 place = element->position;
    // The start is shifted, not the target, so the element ends exactly where it was placed
    // before.
    element->position.y -= offset;
    element->alpha = 0;
    return engine::All(element->MoveTo(place, seconds, engine::OutCubic),
                       element->FadeTo(1, seconds, engine::OutCubic));
}

} // namespace sdk
