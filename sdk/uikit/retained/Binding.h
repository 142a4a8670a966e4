#pragma once

#include "sdk/uikit/Names.h"

// How a view follows its model. Most of it is the engine's: `State` is a Value, `SetIfChanged` its Change,
// and a listener ends with its owner, so that a component needs nothing else.
namespace sdk
{

enum class AsyncStatus { Idle, Loading, Ready, Empty, Error };

// Something that comes later, or doesn't: `AsyncState` is a Value of it.
template <class T> struct AsyncStateValue
{
    AsyncStatus Status = AsyncStatus::Idle;
    T Data{};
    std::string ErrorMessage = {};

    friend bool operator==(const AsyncStateValue&, const AsyncStateValue&) = default;
};

// The bonds of one view to one model, for views that are given another one later. Clear lets go of them,
// and so does the end of the view: `BindingScope`.
class UIToolkitViewBinder : public Component
{
public:
    // Calls `apply` with the present value at once, and with each new one.
    template <class T, class Action> void BindState(Value<T>& state, Action apply)
    {
        _bonds.push_back(state.Calls(this, std::move(apply)));
    }
    void BindShown(Ref<Node> element, Value<bool>& state); // `BindClassToggle`
    void BindCommand(Ref<Node> button, std::function<void()> command);
    void Clear();

private:
    std::vector<engine::Listening> _bonds;
};

// Comes from below while it appears, `offset` units of the way.
Task SlideInFromBottom(Ref<Node> element, float offset, float seconds = 0.18f);

} // namespace sdk
