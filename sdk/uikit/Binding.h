#pragma once

#include "sdk/uikit/UsingEngine.h"

// Data binding between views and models. engine::Value is the observable state. A listener ends with its
// owner, so a component needs no unbinding.
namespace sdk
{

enum class AsyncStatus { Idle, Loading, Ready, Empty, Error };

// Status and result of an asynchronous operation. Put it into a Value to observe it.
template <class T> struct AsyncStateValue
{
    AsyncStatus Status = AsyncStatus::Idle;
    T Data{};
    std::string ErrorMessage = {};

    friend bool operator==(const AsyncStateValue&, const AsyncStateValue&) = default;
};

// The bindings of a view whose model can be replaced. Clear removes them, and so does destroying the view.
class UIToolkitViewBinder : public Component
{
public:
    // Calls `apply` with the current value at once, and then with each new one.
    template <class T, class Action> void BindState(Value<T>& state, Action apply)
    {
        _bindings.push_back(state.Connect(this, std::move(apply)));
    }
    void BindShown(Ref<Node> element, Value<bool>& state); // shows `element` while `state` is true
    void BindCommand(Ref<Node> button, std::function<void()> command); // empty: a press does nothing
    void Clear();

private:
    std::vector<engine::Connection> _bindings;
};

// Fades the element in while it slides up by `offset` units, until its position.y is `targetY`.
Task SlideInFromBottom(Ref<Node> element, float targetY, float offset, float seconds = 0.18f);

} // namespace sdk
