#pragma once

#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include "sdk/core/navigation/Routing.h"

namespace sdk
{

// State of the app (foreground, focus) and the current route.
struct LifecycleSnapshot
{
    bool isForeground = false;
    bool isResumed = false; // has the focus and isn't paused
    Routing routing;

    friend bool operator==(const LifecycleSnapshot&, const LifecycleSnapshot&) = default;
};

class ILifecycleObserver
{
public:
    virtual ~ILifecycleObserver() = default;
    virtual void OnLifecycleChanged(const LifecycleSnapshot& snapshot) = 0;
};

// Tracks focus, pause and navigation. Notifies observers once nothing has changed for 50 ms (debounce).
class LifecycleManager : public engine::Service
{
public:
    static constexpr float DebounceDuration = 0.05f; // seconds

    static LifecycleManager& Instance() { return engine::The<LifecycleManager>(); }
    LifecycleManager();

    // Starts the notifications. Observers aren't called before.
    void Init();

    engine::Value<bool>& ObservableResumedStatus() { return _resumed; }
    engine::Value<bool>& ObservableForeground() { return _foreground; }
    engine::Value<bool>& ObservablePaused() { return _paused; }
    // Also true while the app is paused, since the OS may kill it then.
    engine::Value<bool>& ObservableQuitting() { return _quitting; }
    engine::Value<LifecycleSnapshot>& ObservableLifecycle() { return _lifecycle; }
    const LifecycleSnapshot& CurrentLifecycleSnapshot() const { return _lifecycle.Get(); }

    // A new observer is called after all others the first time, and before them from then on.
    void AddLifecycleObserver(engine::Ref<ILifecycleObserver> observer);
    void RemoveLifecycleObserver(engine::Ref<ILifecycleObserver> observer);

    // Exists while a full-screen ad is on screen, which pauses the app but leaves it in the foreground.
    std::weak_ptr<void> cover;

private:
    void OnApplicationFocus(bool hasFocus);
    void OnApplicationPause(bool isPaused);
    void OnApplicationQuit();
    void OnAppStateChanged(bool isForeground);
    LifecycleSnapshot Snapshot() const;
    engine::Task NotifyDebounced();
    void OnLifecycleChanged(const LifecycleSnapshot& snapshot);

    engine::Value<bool> _resumed = true;
    engine::Value<bool> _foreground = true;
    engine::Value<bool> _paused = false;
    engine::Value<bool> _quitting = false;
    engine::Value<LifecycleSnapshot> _lifecycle;
    engine::Task _notification;
    std::vector<engine::Ref<ILifecycleObserver>> _observers, _newObservers;
};

} // namespace sdk
