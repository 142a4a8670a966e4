/*
 * Keeps a stack of open pages, calls their callbacks as they open, close or change places, and
 * publishes the top page as the current routing. The ways to open a page end in Open, which pushes
 * the route before it runs the page's callbacks. Pages leave through Close or, if destroyed,
 * RemoveDestroyed, and both complete the route's result. Close doesn't publish, so its callers do
 * that next. Callbacks may navigate too, so Open looks its page up again after them.
 */
#include "sdk/core/navigation/Navigator.h"

#include "sdk/core/lifecycle/LifecycleController.h"
#include "sdk/core/log/Log.h"
#include <algorithm>

namespace sdk
{

using engine::Future;
using engine::Ref;

static constexpr auto Tag = "Navigator";

// Calls `callback` of an open page. Its exceptions are logged, as they must not affect other pages.
static void Call(Ref<INavigable> page, void (INavigable::*callback)())
{
    if (page)
        Log::Guard([&] { ((*page).*callback)(); }, Tag);
}

Future<std::any> Navigator::NavigateTo(Route route)
{
    CloseDestroyedPages();
    if (IsOnTop(route.path))
        return _stack.back().result;
    // If the new page throws, Back in Open makes up for this with OnNavigationTransitionIn on the
    // page underneath.
    if (!_stack.empty())
        Call(_stack.back().page, &INavigable::OnNavigationTransitionOut);
    return Open(std::move(route));
}

Future<std::any> Navigator::NavigateTo(Ref<INavigable> page, RouteArgs args, bool isDialog)
{
    return NavigateTo(Route{page->RoutePath(), page, std::move(args), isDialog});
}

Future<std::any> Navigator::NavigateTo(const RoutePath& path, RouteArgs args, bool isDialog)
{
    CloseDestroyedPages();
    if (IsOnTop(path)) // don't create a second page: nothing would close it
        return _stack.back().result;
    return NavigateTo(CreateRoute(path, std::move(args), isDialog));
}

Future<std::any> Navigator::Replace(Route route)
{
    // The page underneath gets no OnNavigationTransitionIn, as the new one covers it at once.
    // Close publishes nothing, so Open still reads the closed page's path as the previous one.
    if (!_stack.empty())
        Close({});
    return Open(std::move(route));
}

Future<std::any> Navigator::Replace(Ref<INavigable> page, RouteArgs args, bool isDialog)
{
    return Replace(Route{page->RoutePath(), page, std::move(args), isDialog});
}

Future<std::any> Navigator::Replace(const RoutePath& path, RouteArgs args, bool isDialog)
{
    // CreateRoute runs first, so an unregistered path throws while the old page is still open.
    return Replace(CreateRoute(path, std::move(args), isDialog));
}

void Navigator::Back(std::any result)
{
    if (_stack.empty())
        throw std::logic_error("No route to go back to");
    Uncover(Close(std::move(result)));
}

void Navigator::BackTo(RoutePath path)
{
    CloseDestroyedPages();
    // Publishes each step, but uncovers only the last page: from A, B, C back to A, the routing
    // becomes B (previous C), then A (previous B), and only A gets OnNavigationTransitionIn.
    while (!_stack.empty() && !IsOnTop(path))
        PublishTop(Close({}));
    if (!_stack.empty())
        Call(_stack.back().page, &INavigable::OnNavigationTransitionIn);
}

void Navigator::BringToTop(Ref<INavigable> page)
{
    CloseDestroyedPages();
    auto route = std::ranges::find(_stack, page, &Route::page);
    if (route == _stack.end() || route + 1 == _stack.end())
        return;
    // A copy, as rotate shifts the elements: bringing up A in A, B, C gives B, C, A, with C as the
    // previous page.
    Route before = _stack.back();
    std::rotate(route, route + 1, _stack.end());
    Call(before.page, &INavigable::OnNavigationTransitionOut);
    Uncover(before.path);
}

void Navigator::RegisterRoute(const RoutePath& path, std::function<Ref<INavigable>()> factory)
{
    _factories[path] = std::move(factory);
}

void Navigator::UnregisterRoute(const RoutePath& path)
{
    _factories.erase(path);
}

bool Navigator::IsOnTop(const RoutePath& path) const
{
    return !_stack.empty() && _stack.back().path == path;
}

// Treats pages that were destroyed without being closed as closed.
void Navigator::CloseDestroyedPages()
{
    // Back also uncovers the next page and publishes it. Destroyed pages further down need
    // neither, as the top stays the same.
    while (!_stack.empty() && _stack.back().page.IsNullOrDestroyed())
        Back();
    RemoveDestroyed();
}

void Navigator::RemoveDestroyed()
{
    std::vector<Route> destroyed;
    for (Route& route : std::exchange(_stack, {}))
        (route.page.IsNullOrDestroyed() ? destroyed : _stack).push_back(std::move(route));
    // Results complete last, when the stack is whole again, in case code that waits for them
    // navigates.
    for (const Route& route : destroyed)
        route.result({});
}

Route Navigator::CreateRoute(const RoutePath& path, RouteArgs args, bool isDialog) const
{
    auto found = _factories.find(path);
    if (found == _factories.end())
        throw std::invalid_argument("Route not found");
    return {path, found->second(), std::move(args), isDialog};
}

Future<std::any> Navigator::Open(Route route)
{
    RoutePath previous = CurrentRoutePath();
    _stack.push_back(route);
    auto position = [&] { return std::ranges::find(_stack, route.page, &Route::page); };
    try
    {
        if (Ref<LifecycleController> controller = route.page->Controller())
            controller->Reopen();
        route.page->OnNavigationCreate();
        CloseDestroyedPages();
        if (position() == _stack.end()) // the page closed itself in OnNavigationCreate
            return route.result;
        PublishTop(previous);
        if (Ref<LifecycleController> controller = route.page->Controller())
            controller->Initialize({route.path, route.args});
    }
    catch (...) // the page didn't open, so close it
    {
        // If B throws after it opened C above A, the stack A, B, C becomes A, C, B, so Back closes
        // B and C stays open.
        if (auto opened = position(); opened != _stack.end())
        {
            std::rotate(opened, opened + 1, _stack.end()); // it may have opened another one
            Back();
        }
        throw;
    }
    return route.result;
}

RoutePath Navigator::Close(std::any result)
{
    // The stack must not be empty. The route leaves it before the callbacks run, so they already
    // find the page underneath on top.
    Route route = std::move(_stack.back());
    _stack.pop_back();
    if (route.page)
    {
        if (Ref<LifecycleController> controller = route.page->Controller())
            Log::Guard([&] { controller->Dispose(); }, Tag);
        Call(route.page, &INavigable::OnNavigationDestroy);
    }
    route.result(std::move(result));
    RemoveDestroyed();
    return route.path;
}

void Navigator::Uncover(RoutePath closed)
{
    if (!_stack.empty())
        Call(_stack.back().page, &INavigable::OnNavigationTransitionIn);
    PublishTop(std::move(closed));
}

void Navigator::PublishTop(RoutePath previous)
{
    if (_stack.empty())
        return _routing.Set({});
    const Route& top = _stack.back();
    _routing.Set({top.path, std::move(previous), top.args, top.isDialog});
}

} // namespace sdk
