#include "sdk/core/lifecycle/LifecycleController.h"

#include "engine/values/Format.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/navigation/Navigator.h"

namespace sdk
{

using engine::Ref;

static constexpr auto Tag = "LifecycleController";

std::string ToText(const LifecycleInfo& info)
{
    const LifecycleSnapshot& snapshot = info.snapshot;
    return engine::Format("LifecycleInfo{snapshot: {0}, topRoute: {1}}",
                          engine::Format("(foreground: {0}, resumed: {1}, route: {2})", snapshot.isForeground,
                                         snapshot.isResumed, snapshot.routing.current.Path()),
                          info.isTopRoute);
}

void LifecycleController::Reopen()
{
    if (!std::exchange(_isDisposed, false))
        return;
    _subscriptions.emplace();
    _info.Set({});
}

void LifecycleController::Initialize(const LifecycleBinding& binding)
{
    LifecycleManager& manager = LifecycleManager::Instance();
    manager.AddLifecycleObserver(Ref<LifecycleController>(this));
    _routePath = binding.routePath;
    OnInit(binding);
    Refresh({manager.CurrentLifecycleSnapshot(), true});
    RefreshSoon();
}

// The manager's snapshot has the new route only after the debounce time, so refresh again then.
engine::Task LifecycleController::RefreshSoon()
{
    co_await engine::RealSeconds(LifecycleManager::DebounceDuration);
    OnLifecycleChanged(LifecycleManager::Instance().CurrentLifecycleSnapshot());
}

void LifecycleController::OnLifecycleChanged(const LifecycleSnapshot& snapshot)
{
    Refresh({snapshot, CheckIsTopRoute()});
}

void LifecycleController::Refresh(const LifecycleInfo& info)
{
    if (_isDisposed)
        return;
    LifecycleInfo before = CurrentLifecycleInfo();
    _info.SetIfDifferent(info);

    auto call = [this](void (LifecycleController::*hook)(), bool isDue) {
        if (isDue && !_isDisposed) // a previous callback may have closed the page
            (this->*hook)();
    };
    call(&LifecycleController::OnAppForeground, !before.snapshot.isForeground && info.snapshot.isForeground);
    call(&LifecycleController::DispatchResumed, !before.IsResumed() && info.IsResumed());
    call(&LifecycleController::DispatchPaused, before.IsResumed() && !info.IsResumed());
    call(&LifecycleController::OnAppBackground, before.snapshot.isForeground && !info.snapshot.isForeground);
}

bool LifecycleController::CheckIsTopRoute() const
{
    return _routePath && *_routePath == Navigator::Instance().CurrentRoutePath();
}

void LifecycleController::AddSubscription(std::function<void()> release)
{
    if (!release)
        return;
    if (_subscriptions)
        _subscriptions->push_back(std::move(release));
    else
        release();
}

void LifecycleController::DisposeSubscriptions()
{
    if (auto all = std::exchange(_subscriptions, std::nullopt))
        for (const auto& release : *all)
            Log::Guard(release, Tag);
}

void LifecycleController::Dispose()
{
    _isDisposed = true;
    Log::Guard([this] { OnDispose(); }, Tag);
    DisposeSubscriptions();
    LifecycleManager::Instance().RemoveLifecycleObserver(Ref<LifecycleController>(this));
}

void LifecycleController::OnDestroy()
{
    if (!_isDisposed)
        Dispose();
}

} // namespace sdk
