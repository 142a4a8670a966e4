#pragma once

#include "engine/tasks/Future.h"
#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include "sdk/core/navigation/Routing.h"
#include <unordered_map>

namespace sdk
{

class LifecycleController;

// Interface of a page. A component of the page implements it.
class INavigable
{
public:
    virtual ~INavigable() = default;

    virtual sdk::RoutePath RoutePath() const = 0;
    // Also called before OnNavigationCreate, when it may still be null.
    virtual engine::Ref<LifecycleController> Controller() { return {}; }

    virtual void OnNavigationCreate() {}
    virtual void OnNavigationDestroy() {}
    virtual void OnNavigationTransitionIn() {}  // the page above was closed
    virtual void OnNavigationTransitionOut() {} // a new page covers this one
};

// An open page.
struct Route
{
    sdk::RoutePath path;
    engine::Ref<INavigable> page;
    RouteArgs args;
    std::optional<bool> isDialog;
    engine::Future<std::any> result = {}; // completes when the page is closed; empty std::any: no result
};

// The stack of open pages, the top page last. The app's own stack of screens reports here what it opens and
// closes. The navigator doesn't own pages: the next call removes those that were destroyed without being
// closed.
class Navigator : public engine::Service
{
public:
    static Navigator& Instance() { return engine::The<Navigator>(); }

    engine::Value<Routing>& ObservableRouting() { return _routing; }
    const Routing& CurrentRouting() const { return _routing.Get(); }
    const RoutePath& CurrentRoutePath() const { return CurrentRouting().current; }
    bool IsOnTop(const RoutePath& path) const; // unlike CurrentRoutePath, true from OnNavigationCreate on

    // Opens a page and returns its result. If the top page has the same path, nothing is opened, and the
    // result is that of the top page. A page that throws while it opens is closed again, and the exception is
    // rethrown.
    engine::Future<std::any> NavigateTo(Route route);
    engine::Future<std::any> NavigateTo(engine::Ref<INavigable> page, RouteArgs args = {},
                                        bool isDialog = false);
    engine::Future<std::any> NavigateTo(const RoutePath& path, RouteArgs args = {}, bool isDialog = false);

    // Closes the top page and opens the new one in its place.
    engine::Future<std::any> Replace(Route route);
    engine::Future<std::any> Replace(engine::Ref<INavigable> page, RouteArgs args = {},
                                     bool isDialog = false);
    engine::Future<std::any> Replace(const RoutePath& path, RouteArgs args = {}, bool isDialog = false);

    void Back(std::any result = {}); // closes the top page; throws if there is none
    void BackTo(RoutePath path);     // closes all pages above `path`, or every page if it isn't open

    void BringToTop(engine::Ref<INavigable> page); // does nothing if the page isn't open

    // `factory` creates the page when NavigateTo or Replace is called with a path only.
    void RegisterRoute(const RoutePath& path, std::function<engine::Ref<INavigable>()> factory);
    void UnregisterRoute(const RoutePath& path);

private:
    void CloseDestroyedPages();
    void RemoveDestroyed();
    Route CreateRoute(const RoutePath& path, RouteArgs args, bool isDialog) const;
    engine::Future<std::any> Open(Route route);
    RoutePath Close(std::any result);
    void Uncover(RoutePath closed);
    void PublishTop(RoutePath previous);

    std::vector<Route> _stack;
    engine::Value<Routing> _routing;
    std::unordered_map<RoutePath, std::function<engine::Ref<INavigable>()>> _factories;
};

} // namespace sdk
