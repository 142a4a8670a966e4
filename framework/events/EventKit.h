#pragma once

#include "engine/tasks/Signal.h"
#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"
#include <algorithm>
#include <any>
#include <deque>
#include <map>
#include <mutex>
#include <stdexcept>

namespace game
{

// Identifies an event by its name and argument types. Declare each event once, as a constant:
//     inline constexpr Event<int> OnCoinChange{"OnCoinChange"};
template <class... Args> struct Event
{
    std::string_view name;
};

// Event bus: listeners register for an Event and are called when it is dispatched. If a listener throws, the
// remaining ones are skipped and the exception reaches the caller of DispatchEvent; Update logs it.
class EventKit
{
public:
    // Adds a listener, which is removed when `target` (`this` or a Ref) is destroyed. `action` is a lambda
    // or a member function of `target` and may omit the event's arguments. If the event has listeners with
    // other argument types, an error is logged and nothing is added.
    template <class... Args, class Target, class Action>
    Connection AddEvent(const Event<Args...>& event, Target target, Action action);

    // Removes the latest registration of this member function for `target`.
    template <class... Args, class Target, class Method>
    void RemoveEvent(const Event<Args...>& event, Target target, Method method);
    void RemoveEventAll(std::string_view name);
    void RemoveEventTarget(const Ref<Object>& target);

    // Calls the listeners at once, in order of registration. Listeners added during the dispatch are not
    // called yet; listeners removed by RemoveEvent during the dispatch still are.
    template <class... Args>
    void DispatchEvent(const Event<Args...>& event, std::type_identity_t<Args>... args);

    // Queues the event for the next Update. Does nothing if the event has no listeners at the moment. Events
    // that listeners queue during Update are dispatched in the same Update, so a listener that always queues
    // its own event never lets it end.
    template <class... Args>
    void DispatchEventLater(const Event<Args...>& event, std::type_identity_t<Args>... args);

    void Update(); // called once per frame: dispatches the queued events

private:
    // Immutable, replaced by a modified copy: a dispatch in progress keeps iterating over the old list.
    struct AnyListeners
    {
        virtual ~AnyListeners() = default;
        virtual std::shared_ptr<AnyListeners> Without(const Ref<Object>& target) const = 0; // null if empty
    };

    template <class... Args> struct Listeners : AnyListeners
    {
        struct Listener
        {
            Ref<Object> target;
            std::any action; // compared by RemoveEvent
            std::function<void(Args...)> call;
            std::shared_ptr<bool> stopped = std::make_shared<bool>(false);

            bool Listens() const { return !target.IsNullOrDestroyed() && !*stopped; }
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

    // Returns nullptr if the event has no listeners. Throws if they expect other arguments.
    template <class... Args> std::shared_ptr<Listeners<Args...>> Find(const Event<Args...>& event) const
    {
        auto found = _events.find(event.name);
        if (found == _events.end())
            return nullptr;
        if (auto listeners = std::dynamic_pointer_cast<Listeners<Args...>>(found->second))
            return listeners;
        if (!found->second->Without(nullptr)) // all listeners are stopped or destroyed
            return nullptr;
        ThrowWrongArguments(event.name);
    }

    // Lets `change` modify a copy of the event's listener list, which then replaces the list. Logs an error
    // and changes nothing if the listeners expect other arguments.
    template <class... Args, class Change> void ModifyListeners(const Event<Args...>& event, Change change)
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

    mutable std::recursive_mutex _mutex; // recursive: listeners run under the lock and may use EventKit
    std::map<std::string, std::shared_ptr<AnyListeners>, std::less<>> _events;
    std::deque<std::function<void()>> _waiting;
};

template <class... Args, class Target, class Action>
Connection EventKit::AddEvent(const Event<Args...>& event, Target target, Action action)
{
    Connection listening;
    ModifyListeners(event, [&](auto& list) {
        std::erase_if(list, [](const auto& listener) { return !listener.Listens(); });
        list.push_back({target, action, MakeCallback<Args...>(&*target, action)});
        listening = Connection(list.back().stopped);
    });
    return listening;
}

template <class... Args, class Target, class Method>
void EventKit::RemoveEvent(const Event<Args...>& event, Target target, Method method)
{
    ModifyListeners(event, [&](auto& list) {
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
        _waiting.push_back([this, name = std::string(event.name), args...] {
            DispatchEvent(Event<Args...>{name}, args...);
        });
}

} // namespace game
