#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "engine/core/Value.h"
#include "sdk/core/navigation/Routing.h"
#include <unordered_map>

namespace sdk
{

class LifecycleController;

// A page: a component that is this, too.
class INavigable
{
public:
    virtual ~INavigable() = default;

    virtual sdk::RoutePath RoutePath() const = 0;
    virtual engine::Ref<LifecycleController> Controller() { return {}; }

    virtual void OnNavigationCreate() {}
    virtual void OnNavigationDestroy() {}
    virtual void OnNavigationTransitionIn() {}  // uncovered, as the page above it is closed
    virtual void OnNavigationTransitionOut() {} // covered by a new page
};

// An open page.
struct Route
{
    sdk::RoutePath path;
    engine::Ref<INavigable> page;
    RouteArgs args;
    std::optional<bool> isDialog;
    engine::Later<std::any> result = {}; // comes when the page is closed; without a value when it has none
};

// Knows which pages are open, the topmost last. The app's stack of screens reports here what it opens and
// closes. Pages are held by Ref: one that ends without being closed is forgotten.
class Navigator : public engine::Service
{
public:
    static Navigator& Instance() { return engine::The<Navigator>(); }

    engine::Value<Routing>& ObservableRouting() { return _routing; }
    const Routing& CurrentRouting() const { return _routing.Get(); }
    const RoutePath& CurrentRoutePath() const { return CurrentRouting().current; }

    // The result is that of the page. Where the same path is on top already, nothing happens, and it is the
    // result of the page that is there.
    engine::Later<std::any> NavigateTo(Route route);
    engine::Later<std::any> NavigateTo(engine::Ref<INavigable> page, RouteArgs args = {},
                                       bool isDialog = false);
    engine::Later<std::any> NavigateTo(const RoutePath& path, RouteArgs args = {}, bool isDialog = false);

    // The new page takes the place of the topmost one.
    engine::Later<std::any> Replace(Route route);
    engine::Later<std::any> Replace(engine::Ref<INavigable> page, RouteArgs args = {}, bool isDialog = false);
    engine::Later<std::any> Replace(const RoutePath& path, RouteArgs args = {}, bool isDialog = false);

    void Back(std::any result = {}); // closes the topmost page
    void BackTo(RoutePath path);     // closes all pages above that one, or simply all

    void BringToTop(engine::Ref<INavigable> page); // if it is open

    // How the page is made when a path alone is given.
    void RegisterRoute(const RoutePath& path, std::function<engine::Ref<INavigable>()> factory);
    void UnregisterRoute(const RoutePath& path);

private:
    bool IsOnTop(const RoutePath& path) const;
    void Settle();
    void ForgetLost();
    Route Make(const RoutePath& path, RouteArgs args, bool isDialog) const;
    engine::Later<std::any> Open(Route route);
    RoutePath Close(std::any result);
    void Uncover(RoutePath closed);
    void PublishTop(RoutePath previous);

    std::vector<Route> _stack;
    engine::Value<Routing> _routing;
    std::unordered_map<RoutePath, std::function<engine::Ref<INavigable>()>> _factories;
};

} // namespace sdk
