/*
 * Ties a view's nodes to model state and button clicks, keeping each connection so that Clear can
 * cut them together before another model is bound.
 */
#include "sdk/uikit/Binding.h"

namespace sdk
{

void UIToolkitViewBinder::BindShown(Ref<Node> element, Value<bool>& state)
{
    BindState(state, [element](bool isShown) { element->Show(isShown); });
}

void UIToolkitViewBinder::BindCommand(Ref<Node> button, std::function<void()> command)
{
    // Calling an empty std::function would throw, so a lambda that does nothing replaces it.
    _bindings.push_back(button->clicked.Connect(this, command ? std::move(command) : [] {}));
}

void UIToolkitViewBinder::Clear()
{
    for (engine::Connection& binding : _bindings)
        binding.Disconnect();
    _bindings.clear();
}

Task SlideInFromBottom(Ref<Node> element, float targetY, float offset, float seconds)
{
    const Vec2 target{element->position.x, targetY};
    // With targetY 100 and offset 40, the slide starts at y 60.
    element->MoveTo(target - Vec2{0, offset}, 0); // also stops an earlier slide
    element->FadeTo(0, 0);
    return engine::All(element->MoveTo(target, seconds, engine::OutCubic),
                       element->FadeTo(1, seconds, engine::OutCubic));
}

} // namespace sdk
