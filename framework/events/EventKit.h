#pragma once

#include "engine/core/Signal.h"
#include "framework/core/LogKit.h"
#include "framework/core/Names.h"
#include <algorithm>
#include <any>
#include <deque>
#include <map>
#include <mutex>
#include <stdexcept>

namespace game
{

// An event: its name, and the types of its arguments. Each is declared once, as a constant:
//     inline constexpr Event<int> OnCoinChange{"OnCoinChange"};
template <class... Args> struct Event
{
    std::string_view name;
};

// Calls the listeners of an event. An exception in one skips the others and reaches the caller.
class EventKit
{
public:
    // `action` is a lambda or a member function of `target`, may leave the arguments out, and ends with the
    // target, which is `this` or a Ref. One name always has the same types of arguments.
    template <class... Args, class Target, class Action>
    Listening AddEvent(const Event<Args...>& event, Target target, Action action);

    // Takes back one registration of a member function, the latest.
    template <class... Args, class Target, class Method>
    void RemoveEvent(const Event<Args...>& event, Target target, Method method);
    void RemoveEventAll(std::string_view name);
    void RemoveEventTarget(const Ref<Object>& target);

    // Calls in the order of listening. A listener that is added meanwhile is called the next time, and one that
    // is removed meanwhile still this time.
    template <class... Args>
    void DispatchEvent(const Event<Args...>& event, std::type_identity_t<Args>... args);

    // Calls the listeners in the next frame. Forgotten when there are none now.
    template <class... Args>
    void DispatchEventLater(const Event<Args...>& event, std::type_identity_t<Args>... args);

    void Update(); // dispatches the events that have waited for this frame

private:
    // Never changed, only replaced: a telling that is under way goes on with the list that it has.
    struct AnyListeners
    {
        virtual ~AnyListeners() = default;
        virtual std::shared_ptr<AnyListeners> Without(const Ref<Object>& target) const = 0; // none: null
    };

    template <class... Args> struct Listeners : AnyListeners
    {
        struct Listener
        {
            Ref<Object> target;
            std::any action; // by which it is found again
            std::function<void(Args...)> call;
            std::shared_ptr<bool> stopped = std::make_shared<bool>(false);

            bool Listens() const { return !target.Ending() && !*stopped; }
        };
        std::vector<Listener> list;

        std::shared_ptr<AnyListeners> Without(const Ref<Object>& target) const override
        {
            auto rest = std::make_shared<Listeners>(*this);
            std::erase_if(rest->list, [&](const Listener& listener) {
                return !listener.Listens() || listener.target == target;
            });
            return rest->list.empty() ? nullptr : rest;
        }
    };

    // Null when there are no listeners. Throws when they expect other arguments.
    template <class... Args> std::shared_ptr<Listeners<Args...>> Find(const Event<Args...>& event) const
    {
        auto found = _events.find(event.name);
        if (found == _events.end())
            return nullptr;
        if (auto listeners = std::dynamic_pointer_cast<Listeners<Args...>>(found->second))
            return listeners;
        if (!found->second->Without(nullptr)) // all of them have ended
            return nullptr;
        ThrowWrongArguments(event.name);
    }

    // Replaces the listeners of an event by what `change` makes of them. Refuses, and logs, when they expect
    // other arguments.
    template <class... Args, class Change> void Edit(const Event<Args...>& event, Change change)
    {
        std::scoped_lock lock(_mutex);
        try
        {
            auto now = Find(event);
            auto next =
                now ? std::make_shared<Listeners<Args...>>(*now) : std::make_shared<Listeners<Args...>>();
            change(next->list);
            Replace(event.name, next->list.empty() ? nullptr : next);
        }
        catch (const std::invalid_argument&)
        {
            LogKit::E("参数类型或者数量错误！！！");
        }
    }

    [[noreturn]] static void ThrowWrongArguments(std::string_view name);
    void Replace(std::string_view name, std::shared_ptr<AnyListeners> listeners);

    mutable std::recursive_mutex _mutex; // held while listeners are called: they may call anything here
    std::map<std::string, std::shared_ptr<AnyListeners>, std::less<>> _events;
    std::deque<std::function<void()>> _waiting;
};

template <class... Args, class Target, class Action>
Listening EventKit::AddEvent(const Event<Args...>& event, Target target, Action action)
{
    Listening listening;
    Edit(event, [&](auto& list) {
        std::erase_if(list, [](const auto& listener) { return !listener.Listens(); });
        list.push_back({target, action, detail::Bound<Args...>(&*target, action)});
        listening = Listening(list.back().stopped);
    });
    return listening;
}

template <class... Args, class Target, class Method>
void EventKit::RemoveEvent(const Event<Args...>& event, Target target, Method method)
{
    Edit(event, [&](auto& list) {
        auto latest = std::find_if(list.rbegin(), list.rend(), [&](const auto& listener) {
            const Method* known = std::any_cast<Method>(&listener.action);
            return known && *known == method && listener.target == Ref<Object>(target);
        });
        if (latest != list.rend())
            list.erase(std::next(latest).base());
    });
}

template <class... Args>
void EventKit::DispatchEvent(const Event<Args...>& event, std::type_identity_t<Args>... args)
{
    std::scoped_lock lock(_mutex);
    auto listeners = Find(event);
    if (!listeners)
        return;
    for (const auto& listener : listeners->list)
        if (listener.Listens())
            listener.call(args...);
}

template <class... Args>
void EventKit::DispatchEventLater(const Event<Args...>& event, std::type_identity_t<Args>... args)
{
    std::scoped_lock lock(_mutex);
    if (Find(event))
        _waiting.push_back([this, event, args...] { DispatchEvent(event, args...); });
}

} // namespace game
