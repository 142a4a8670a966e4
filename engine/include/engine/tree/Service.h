#pragma once

#include "engine/tree/Object.h"
#include <atomic>

namespace engine
{

// Base class of objects that outlive screens, mostly singletons (managers, stores). Their tasks run to the
// end, even if a component that waits for them is destroyed or a task that they wait for is stopped. If one
// is deleted while the game runs, its destructor has to call StopTasks: a Finally may still use its members.
class Service : public Object
{
};

namespace detail
{
void MakeOnce(const std::function<void()>& make);
} // namespace detail

// Calls `action` in Scene::End, once the nodes are deleted. The last added action comes first.
void AtSceneEnd(std::function<void()> action);

// The singleton of type T, created on first use; thread-safe:
//     static Wallet& Instance() { return engine::The<Wallet>(); }
// Scene::End deletes the singletons after the nodes, newest first, so each test starts with new ones. One
// whose thread uses another has to create that first, so that it is deleted later.
template <class T> T& The()
{
    static std::atomic<T*> one = nullptr;
    if (T* made = one)
        return *made;
    detail::MakeOnce([] {
        if (one)
            return;
        one = new T;
        AtSceneEnd([] { delete one.exchange(nullptr); });
    });
    return *one;
}

} // namespace engine
