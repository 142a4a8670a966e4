#pragma once

#include "engine/tasks/Task.h"
#include <utility>

namespace engine
{

namespace detail
{
Task MakeSignalWait();
void CompleteWaits(const std::vector<Task>& waits);
void StopWaits(std::vector<Task> waits);      // stops them later in this frame
void LogListenerException(const Life& owner); // logs the current exception, which a listener has thrown

template <class Action, class... Args> void CallWithOptionalArguments(Action&& action, Args&... args)
{
    if constexpr (std::is_invocable_v<Action, Args&...>)
        action(args...);
    else
        action();
}

} // namespace detail

// Makes a callback from a lambda or a member function of `owner`, which may omit the arguments.
template <class... Args, class Owner, class Action>
std::function<void(Args...)> MakeCallback([[maybe_unused]] Owner* owner, Action action)
{
    using detail::CallWithOptionalArguments;
    if constexpr (std::is_member_function_pointer_v<Action>)
        return [owner, action](Args... args) {
            CallWithOptionalArguments(std::bind_front(action, owner), args...);
        };
    else
        return [action](Args... args) mutable { CallWithOptionalArguments(action, args...); };
}

// Handle to a listener that Signal::Connect has added, to remove it before its owner is destroyed. Assigning
// another handle removes the listener, too; destroying the handle does not.
class Connection
{
public:
    Connection() = default;
    Connection(const Connection&) = default;
    explicit Connection(std::shared_ptr<bool> isDisconnected) : _isDisconnected(std::move(isDisconnected)) {}
    Connection& operator=(Connection next)
    {
        if (_isDisconnected != next._isDisconnected)
            Disconnect();
        _isDisconnected = std::move(next._isDisconnected);
        return *this;
    }

    void Disconnect() // takes effect at once, even if the signal is being raised
    {
        if (_isDisconnected)
            *_isDisconnected = true;
    }

private:
    std::shared_ptr<bool> _isDisconnected; // shared with the signal
};

// An event with listeners (observers): `button->clicked.Connect(this, &Shop::Buy)`. A task can wait for the
// next time that it is raised: `co_await button->clicked`. Destroying the signal stops these tasks.
template <class... Args> class Signal
{
public:
    Signal() = default;
    Signal(const Signal&) = delete;
    Signal& operator=(const Signal&) = delete;

    // Adds a listener: a lambda or a member function of `owner`, which may omit the arguments. It is removed
    // when the owner is destroyed. `owner` is `this` or a Ref.
    template <class Owner, class Action> Connection Connect(Owner owner, Action action)
    {
        const std::shared_ptr<detail::Life>& life = detail::LifeOf(*owner);
        Listeners& listeners = ModifiableListeners();
        std::erase_if(listeners, [](const Listener& listener) {
            return listener.owner->isGone || *listener.isDisconnected;
        });
        auto isDisconnected = std::make_shared<bool>(false);
        listeners.push_back({life, isDisconnected, MakeCallback<Args...>(&*owner, std::move(action))});
        return Connection(isDisconnected);
    }

    // Removes all listeners of `owner`. If the signal is being raised, they are still called this time.
    void Disconnect(Ref<Object> owner)
    {
        if (_state && owner)
            std::erase_if(ModifiableListeners(),
                          [&](const Listener& listener) { return listener.owner == detail::LifeOf(*owner); });
    }
    void RemoveAllListeners()
    {
        if (_state)
            ModifiableListeners().clear();
    }

    // Raises the signal: calls the listeners in the order in which they were added. Those that are added
    // meanwhile are not called yet. Exceptions are logged.
    void operator()(Args... args)
    {
        if (!_state)
            return;
        std::shared_ptr<const Listeners> listeners = _state->listeners; // a listener may destroy the signal
        std::vector<Task> waits;
        waits.swap(_state->waits);
        for (const Listener& listener : *listeners)
        {
            if (listener.owner->isDestroyed || *listener.isDisconnected)
                continue;
            try
            {
                listener.action(args...);
            }
            catch (...)
            {
                detail::LogListenerException(*listener.owner);
            }
        }
        if (!waits.empty())
            detail::CompleteWaits(waits);
    }

    // A task that completes when the signal is raised the next time.
    operator Task()
    {
        std::vector<Task>& waits = EnsureState().waits;
        std::erase_if(waits, [](const Task& wait) { return !wait.Running(); });
        return waits.emplace_back(detail::MakeSignalWait());
    }

    // True if the signal ever had a listener or a waiting task.
    bool WasEverUsed() const { return bool(_state); }

private:
    struct Listener
    {
        std::shared_ptr<detail::Life> owner;
        std::shared_ptr<bool> isDisconnected;
        std::function<void(Args...)> action;
    };
    using Listeners = std::vector<Listener>;

    struct State
    {
        std::shared_ptr<Listeners> listeners = std::make_shared<Listeners>();
        std::vector<Task> waits;

        ~State()
        {
            if (!waits.empty())
                detail::StopWaits(std::move(waits));
        }
    };

    State& EnsureState()
    {
        if (!_state)
            _state = std::make_unique<State>();
        return *_state;
    }

    // Returns the list for modification; copies it first if the signal is being raised.
    Listeners& ModifiableListeners()
    {
        std::shared_ptr<Listeners>& listeners = EnsureState().listeners;
        if (listeners.use_count() > 1)
            listeners = std::make_shared<Listeners>(*listeners);
        return *listeners;
    }

    std::unique_ptr<State> _state;
};

template <class... Args> detail::Awaiter operator co_await(Signal<Args...>& signal)
{
    return {signal};
}

} // namespace engine
