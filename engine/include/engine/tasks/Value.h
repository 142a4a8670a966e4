#pragma once

#include "engine/tasks/Signal.h"

namespace engine
{

// An observable value, such as a setting or a balance. `co_await value` waits until it is set the next time.
template <class T> class Value
{
public:
    Value(T value = {}) : _value(std::move(value)) {}

    const T& Get() const { return _value; }

    // Set always notifies listeners. SetIfDifferent returns false, and doesn't, if it is the current value.
    void Set(T value)
    {
        _value = std::move(value);
        _changed(_value);
    }
    bool SetIfDifferent(T value)
    {
        if (value == _value)
            return false;
        Set(std::move(value));
        return true;
    }

    // Adds a listener, as Signal::Connect does, and calls it at once with the current value.
    template <class Owner, class Action> Connection Connect(Owner owner, Action action)
    {
        auto call = MakeCallback<const T&>(&*owner, std::move(action));
        call(_value);
        return _changed.Connect(owner, call);
    }

    // A task that completes when the value is set the next time.
    operator Task() { return _changed; }

private:
    T _value;
    Signal<const T&> _changed;
};

template <class T> detail::Awaiter operator co_await(Value<T>& value)
{
    return {value};
}

} // namespace engine
