#include "sdk/core/lifecycle/LifecycleManager.h"

#include "engine/host/Device.h"
#include "engine/values/Format.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/navigation/Navigator.h"
#include <algorithm>
#include <malloc.h>

namespace sdk
{

using engine::Format;
using engine::Ref;

static constexpr auto Tag = "LifecycleManager";

LifecycleManager::LifecycleManager()
{
    engine::Device& device = engine::ThisDevice();
    device.focused.Connect(this, &LifecycleManager::OnApplicationFocus);
    device.paused.Connect(this, &LifecycleManager::OnApplicationPause);
    device.quitting.Connect(this, &LifecycleManager::OnApplicationQuit);
}

void LifecycleManager::Init()
{
    _lifecycle.Set(Snapshot());
    auto notifySoon = [this] { _notification = NotifyDebounced(); };
    Navigator::Instance().ObservableRouting().Connect(this, notifySoon);
    _resumed.Connect(this, notifySoon);
    _foreground.Connect(this, notifySoon);
    _paused.Connect(this, notifySoon);
}

void LifecycleManager::AddLifecycleObserver(Ref<ILifecycleObserver> observer)
{
    _newObservers.push_back(observer);
}

void LifecycleManager::RemoveLifecycleObserver(Ref<ILifecycleObserver> observer)
{
    if (std::erase(_observers, observer) == 0)
        std::erase(_newObservers, observer);
}

void LifecycleManager::OnApplicationFocus(bool hasFocus)
{
    Log::I(Format("OnApplicationFocus: {0}", hasFocus), Tag);
    _resumed.Set(hasFocus);
}

void LifecycleManager::OnApplicationPause(bool isPaused)
{
    Log::I(Format("OnApplicationPause: {0}", isPaused), Tag);
    _paused.Set(isPaused);
    if (isPaused)
        Log::I("Android app paused, triggering quit event", Tag);
    _quitting.Set(isPaused);
    OnAppStateChanged(!isPaused || !cover.expired());
}

void LifecycleManager::OnApplicationQuit()
{
    Log::I("OnApplicationQuit", Tag);
    _quitting.Set(true);

    auto megabytes = [](size_t bytes) { return (long long)(bytes / 1'048'576); };
    struct mallinfo2 memory = mallinfo2();
    KivoAnalytics::Instance().LogEvent("kivosdk_state",
                                       {{"item_category", "quit"},
                                        {"mem_allocated_mb", megabytes(memory.uordblks + memory.hblkhd)},
                                        {"mem_reserved_mb", megabytes(memory.arena + memory.hblkhd)},
                                        {"mem_mono_mb", 0}}); // there is no managed heap
}

void LifecycleManager::OnAppStateChanged(bool isForeground)
{
    bool hasChanged = _foreground.SetIfDifferent(isForeground);
    Log::I(Format("AppState changed to: {0} changed:{1}", isForeground ? "Foreground" : "Background",
                  hasChanged),
           Tag);
    if (!hasChanged)
        return;
    Log::I(Format("App state changed to: {0}", isForeground ? "Foreground" : "Background"),
           "AppStateEventNotifier");
    KivoAnalytics::Instance().LogEvent(
        "kivosdk_state", {{"item_category", "lifecycle"}, {"foreground", isForeground ? "true" : "false"}});
}

LifecycleSnapshot LifecycleManager::Snapshot() const
{
    return {_foreground.Get(), _resumed.Get() && !_paused.Get(), Navigator::Instance().CurrentRouting()};
}

// Debounces in real time: a paused game can lose the focus, too.
engine::Task LifecycleManager::NotifyDebounced()
{
    co_await engine::RealSeconds(DebounceDuration);
    OnLifecycleChanged(Snapshot());
}

static void Notify(Ref<ILifecycleObserver> observer, const LifecycleSnapshot& snapshot)
{
    if (observer)
        Log::Guard([&] { observer->OnLifecycleChanged(snapshot); }, Tag);
}

// Iterates over copies, since observers may be added and removed during the notification.
void LifecycleManager::OnLifecycleChanged(const LifecycleSnapshot& snapshot)
{
    _lifecycle.Set(snapshot);
    for (Ref<ILifecycleObserver> observer : std::vector(_observers))
        if (std::ranges::count(_observers, observer))
            Notify(observer, snapshot);
    for (Ref<ILifecycleObserver> observer : std::vector(_newObservers))
        if (std::erase(_newObservers, observer))
        {
            _observers.insert(_observers.begin(), observer);
            Notify(observer, snapshot);
        }
}

} // namespace sdk
