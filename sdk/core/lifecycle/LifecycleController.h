#pragma once

#include "engine/core/Component.h"
#include "sdk/core/lifecycle/LifecycleManager.h"

namespace sdk
{

// How a page stands.
struct LifecycleInfo
{
    LifecycleSnapshot snapshot;
    bool isTopRoute = false;

    bool IsResumed() const { return snapshot.isResumed && snapshot.isForeground && isTopRoute; }

    friend bool operator==(const LifecycleInfo&, const LifecycleInfo&) = default;
};

std::string ToText(const LifecycleInfo& info);

// What a page is opened with.
struct LifecycleBinding
{
    RoutePath routePath;
    RouteArgs args;
};

// Tells a page when it comes and goes: it is resumed while it is on top of an application that is in the
// foreground and has the focus. A component of the page's node, which hands it out as INavigable::Controller.
class LifecycleController : public engine::Component, public ILifecycleObserver
{
public:
    void OnLifecycleChanged(const LifecycleSnapshot& snapshot) override;

    // Called by the navigator when the page is opened and closed; the page's own end closes it as well.
    virtual void Initialize(const LifecycleBinding& binding);
    virtual void Dispose();

    engine::Value<LifecycleInfo>& ObservableLifecycleInfo() { return _info; }
    const LifecycleInfo& CurrentLifecycleInfo() const { return _info.Get(); }
    bool CheckIsTopRoute() const; // never, for one that was not opened as a page

    // `release` ends a subscription. It is called when the page is closed, or at once when it is closed already.
    void AddSubscription(std::function<void()> release);
    void DisposeSubscriptions();

protected:
    virtual void DispatchResumed() { OnResumed(); }
    virtual void DispatchPaused() { OnPaused(); }

    virtual void OnInit(const LifecycleBinding&) {}
    virtual void OnAppForeground() {}
    virtual void OnResumed() {}
    virtual void OnPaused() {}
    virtual void OnAppBackground() {}
    virtual void OnDispose() {}

    void OnDestroy() override;

private:
    engine::Task RefreshSoon();
    void Refresh(const LifecycleInfo& info);

    std::optional<RoutePath> _routePath;
    engine::Value<LifecycleInfo> _info;
    std::optional<std::vector<std::function<void()>>> _subscriptions{std::in_place}; // none: released
    bool _isDisposed = false;
};

} // namespace sdk
