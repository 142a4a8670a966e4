/*
 * Holds the parts of the event bus that need no templates: removal of listeners by name or target,
 * and delivery of queued events. Queued deliveries run in the order they were queued, and each
 * looks up the listeners anew, so an event whose listeners have gone in the meantime reaches
 * nobody.
 */
#include "framework/events/EventKit.h"

namespace game
{

void EventKit::RemoveEventAll(std::string_view name)
{
    std::scoped_lock lock(_mutex);
    Replace(name, nullptr);
}

void EventKit::RemoveEventTarget(const Ref<Object>& target)
{
    std::scoped_lock lock(_mutex);
    for (auto event = _events.begin(); event != _events.end();)
    {
        // Without also drops stopped listeners; a null result means that none remain, and the
        // entry goes.
        event->second = event->second->Without(target);
        event = event->second ? std::next(event) : _events.erase(event);
    }
}

// The mutex is released before each delivery: DispatchEvent locks it again.
void EventKit::Update()
{
    for (;;)
    {
        std::function<void()> delivery;
        {
            std::scoped_lock lock(_mutex);
            if (_waiting.empty())
                return;
            delivery = std::move(_waiting.front());
            _waiting.pop_front();
        }
        LogKit::Guard(delivery);
    }
}

void EventKit::Replace(std::string_view name, std::shared_ptr<AnyListeners> listeners)
{
    // A null list is never stored, because Find dereferences what it finds.
    if (listeners)
        _events.insert_or_assign(std::string(name), std::move(listeners));
    else if (auto event = _events.find(name); event != _events.end())
        _events.erase(event);
}

void EventKit::ThrowWrongArguments(std::string_view name)
{
    throw std::invalid_argument(std::string(name) + " has listeners that expect other arguments");
}

} // namespace game
