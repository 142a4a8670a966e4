#include "sdk/uikit/Binding.h"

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
    for (engine::Connection& binding : _bindings)
        binding.Disconnect();
    _bindings.clear();
}

Task SlideInFromBottom(Ref<Node> element, float offset, float seconds)
{
    const Vec2 target = element->position;
    element->position.y -= offset;
    element->alpha = 0;
    return engine::All(element->MoveTo(target, seconds, engine::OutCubic),
                       element->FadeTo(1, seconds, engine::OutCubic));
}

} // namespace sdk
