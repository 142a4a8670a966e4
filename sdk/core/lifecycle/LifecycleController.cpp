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
    return engine::Format(
        "LifecycleInfo{snapshot: (foreground: {0}, resumed: {1}, route: {2}), topRoute: {3}}",
        snapshot.isForeground, snapshot.isResumed, snapshot.routing.current.Path(), info.isTopRoute);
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
    for (Callback callback : Update({manager.CurrentLifecycleSnapshot(), true}))
        Call(callback); // if it throws, the page doesn't open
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
    for (Callback callback : Update({snapshot, CheckIsTopRoute()}))
        Log::Guard([&] { Call(callback); }, Tag);
}

std::vector<LifecycleController::Callback> LifecycleController::Update(const LifecycleInfo& info)
{
    if (_isDisposed)
        return {};
    const LifecycleInfo before = CurrentLifecycleInfo();
    _info.SetIfDifferent(info);

    std::vector<Callback> due;
    if (!before.snapshot.isForeground && info.snapshot.isForeground)
        due.push_back(&LifecycleController::OnAppForeground);
    if (!before.IsResumed() && info.IsResumed())
        due.push_back(&LifecycleController::DispatchResumed);
    if (before.IsResumed() && !info.IsResumed())
        due.push_back(&LifecycleController::DispatchPaused);
    if (before.snapshot.isForeground && !info.snapshot.isForeground)
        due.push_back(&LifecycleController::OnAppBackground);
    return due;
}

void LifecycleController::Call(Callback callback)
{
    if (!_isDisposed) // a previous callback may have closed the page
        (this->*callback)();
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
