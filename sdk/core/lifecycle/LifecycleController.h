#pragma once

#include "engine/tree/Component.h"
#include "sdk/core/lifecycle/LifecycleManager.h"

namespace sdk
{

// Lifecycle state of a page.
struct LifecycleInfo
{
    LifecycleSnapshot snapshot;
    bool isTopRoute = false;

    bool IsResumed() const { return snapshot.isResumed && snapshot.isForeground && isTopRoute; }

    friend bool operator==(const LifecycleInfo&, const LifecycleInfo&) = default;
};

std::string ToText(const LifecycleInfo& info);

// Route and arguments that a page is opened with.
struct LifecycleBinding
{
    RoutePath routePath;
    RouteArgs args;
};

// Lifecycle callbacks of a page. A page is resumed while it is the top route and the app is in the
// foreground and has the focus. Add this component to the page's node and return it from
// INavigable::Controller().
class LifecycleController : public engine::Component, public ILifecycleObserver
{
public:
    void OnLifecycleChanged(const LifecycleSnapshot& snapshot) override;

    // Called by the Navigator when the page opens and closes. Reopen comes before OnNavigationCreate, so that
    // a page which was closed can add subscriptions there. Destroying the page's node calls Dispose, too.
    void Reopen();
    virtual void Initialize(const LifecycleBinding& binding);
    virtual void Dispose();

    engine::Value<LifecycleInfo>& ObservableLifecycleInfo() { return _info; }
    const LifecycleInfo& CurrentLifecycleInfo() const { return _info.Get(); }
    bool CheckIsTopRoute() const; // false if Initialize was never called

    // `release` ends a subscription. It is called when the page closes, or at once if it is closed already.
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
    using Callback = void (LifecycleController::*)();

    engine::Task RefreshSoon();
    std::vector<Callback> Update(const LifecycleInfo& info); // returns the callbacks that are due
    void Call(Callback callback);

    std::optional<RoutePath> _routePath;
    engine::Value<LifecycleInfo> _info;
    std::optional<std::vector<std::function<void()>>> _subscriptions{std::in_place}; // nullopt: disposed
    bool _isDisposed = false;
};

} // namespace sdk
