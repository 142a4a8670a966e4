/*
 * Opens, stacks and closes screens, which are kept as entries in _uis. Open and OpenNow take a
 * number from _openCount, then refresh the entry if the screen is already open, or load its asset
 * and let OpenAfterLoad build it. Remove plays the exit animation and then hides or destroys the
 * screen. SortUIStack derives draw order and visibility from the numbers and layers. Callbacks of
 * a screen can open or close others in the middle of these steps, so the methods work on copies
 * and look entries up again.
 */
#include "framework/ui/UIKit.h"

#include "engine/host/Device.h"
#include "engine/tasks/Clock.h"
#include "engine/tree/Scene.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/resources/ResKit.h"
#include "framework/ui/UIAnimationBase.h"
#include <algorithm>
#include <map>

namespace game
{

// The first screen of a layer gets order 0, the second 200, the third 400.
constexpr int OrdersPerScreen = 200;

UIKit::UIKit()
{
    // SortUIStack assigns layers by the text of their UILayer value, so the names here have to
    // match it.
    Scene::SetLayers(
        {"Default", "SceneLayer", "BaseLayer", "MiddleLayer", "PopupLayer", "TopLayer", "NotifyLayer"});
    Scene::Root().backKey.Connect(this, [this] {
        LogKit::I("返回键被点击");
        CloseTop();
    });
}

Ref<Node> UIKit::GetUIRoot()
{
    if (!_uiRoot)
        _uiRoot = Scene::Root().Child("UIRoot/Root");
    return _uiRoot;
}

void UIKit::ReserveBottom(float height)
{
    constexpr float FreeInTemplates = 150;
    const Vec2 canvas = ThisDevice().CanvasSize();
    // Example: on a canvas of 1080 x 1920 a height of 342 takes 192. The scale becomes 0.9, size.x
    // 120, as 1200 * 0.9 = 1080, and position.y 96. A height up to 150 gives scale 1 and no
    // offset.
    const float taken = std::max(height - FreeInTemplates, 0.f);
    Ref<Node> root = GetUIRoot();
    root->scale = 1 - taken / canvas.y;
    root->size.x = canvas.x / root->scale - canvas.x; // still fills the width of the canvas
    root->position.y = taken / 2;
}

// ---------------------------------------------------------------- opening

Future<Ref<UIView>> UIKit::Open(ScreenClass screen, Params params)
{
    // Taken before the first wait, so screens are stacked in the order of the calls, not in that
    // in which loading ends. CloseAll stores the current count: if it is 6, requests 5 and 6
    // return null once they resume, while 7 goes on.
    const int openRequest = ++_openCount;
    // Waits for the exit animation to end. The entry is looked up anew in each frame, since it may
    // be gone by then.
    while (Find(screen) && Find(screen)->isClosing)
        co_await NextFrame();
    if (openRequest <= _abandonedRequests)
        co_return nullptr;

    if (Entry* entry = Find(screen))
        co_return OpenAgain(*entry, params, openRequest);
    if (!CanLoad(screen))
        co_return nullptr;

    const std::string path = screen.attribute.path;
    _opening.push_back(screen);
    co_await App::Res->LoadAssetAsync(path, path);
    // _opening isn't touched here: CloseAll has cleared it, and an entry for this screen would now
    // belong to a later request.
    if (openRequest <= _abandonedRequests)
    {
        LogKit::I("界面打开失败，已经被关闭");
        App::Res->ReleaseAsset(path);
        co_return nullptr;
    }
    std::erase(_opening, screen);
    co_return OpenAfterLoad(screen, params, openRequest);
}

Ref<UIView> UIKit::OpenNow(const ScreenClass& screen, const Params& params)
{
    const int openRequest = ++_openCount;
    if (Entry* entry = Find(screen))
    {
        // This method can't wait for the exit animation as Open does, so it gives up on a closing
        // screen.
        if (!entry->isClosing)
            return OpenAgain(*entry, params, openRequest);
        LogKit::E(Format("{0} 正在关闭中...", screen.fullName));
        return nullptr;
    }
    if (!CanLoad(screen))
        return nullptr;
    App::Res->LoadAsset(screen.attribute.path, screen.attribute.path);
    return OpenAfterLoad(screen, params, openRequest);
}

Ref<UIView> UIKit::OpenAgain(Entry& entry, const Params& params, int openRequest)
{
    LogKit::I("界面已经打开中，执行OnRefresh方法");
    entry.isHiddenByClose = false;
    // The new number moves the screen to the top of the stack in SortUIStack.
    entry.openRequest = openRequest;
    Ref<UIView> view = entry.view; // `entry` may be gone after Refresh
    SetArgs(*view, params);
    LogKit::Guard([&] { view->Refresh(); });
    SortUIStack(false);
    return view;
}

bool UIKit::CanLoad(const ScreenClass& screen) const
{
    if (std::ranges::count(_opening, screen))
    {
        LogKit::I("界面正在打开中，无法重复打开");
        LogKit::E("界面正在打开中，无法重复打开");
        return false;
    }
    if (*screen.attribute.path == '\0')
    {
        LogKit::I("找不到UI配置，无法打开");
        return false;
    }
    return true;
}

// If opening fails, everything is undone and the exception is rethrown. The screen can then be opened again.
Ref<UIView> UIKit::OpenAfterLoad(const ScreenClass& screen, const Params& params, int openRequest)
{
    Ref<Node> top;
    try
    {
        top = GetUIRoot()->AddTemplate(screen.attribute.path);
        Ref<UIView> view = top->Get<UIView>();
        if (!view)
            throw std::runtime_error(Format("{0} is no screen", screen.attribute.path));
        view->_screen = screen;
        // Added before Initialize, so that the screen can already be found and closed from there.
        _uis.push_back({screen, view, openRequest});
        SetArgs(*view, params);
        sdk::Navigator::Instance().NavigateTo(view);
        view->Initialize();
        if (!Find(screen)) // the screen was closed by its own Initialize
            return nullptr;
        SortUIStack(false);
        return view;
    }
    catch (...)
    {
        std::erase_if(_uis, [&](const Entry& entry) { return entry.screen == screen; });
        if (top)
            top->Destroy();
        // Balances the load in Open or OpenNow.
        App::Res->ReleaseAsset(screen.attribute.path);
        SortUIStack(false); // shows screens that the failed one had hidden
        throw;
    }
}

void UIKit::SetArgs(UIView& view, const Params& params)
{
    LogKit::I("更新 界面参数" + params.logText);
    if (params.setArgs)
        params.setArgs(view);
}

// ---------------------------------------------------------------- closing

Task UIKit::Remove(ScreenClass screen, std::function<void()> callback)
{
    Entry* entry = Find(screen);
    if (!entry)
        co_return;
    if (entry->isClosing)
    {
        LogKit::E(Format("{0} 正在关闭中...", screen.fullName));
        co_return;
    }

    // Keeps hold of the view: _uis may change during the animation, which can make `entry`
    // invalid.
    Ref<UIView> view = entry->view;
    // Until this is cleared or the entry is erased, Open waits, OpenNow and Remove refuse, and
    // SortUIStack doesn't hide the screen.
    entry->isClosing = true;
    try
    {
        // If the animation throws, the error is logged and the screen closes all the same.
        if (Ref<UIAnimationBase> animation = view->node.Get<UIAnimationBase>())
            co_await animation->PlayExitAnimation().Over();
    }
    catch (const std::exception& error)
    {
        LogKit::Exception(error);
    }
    entry = Find(screen);
    if (!entry || entry->view != view) // closed by CloseAll meanwhile
        co_return;

    if (screen.attribute.hideWhenRemove)
    {
        // View, entry and asset stay, so the next Open goes through OpenAgain without loading.
        entry->isClosing = false;
        entry->isHiddenByClose = true;
        view->node.Hide();
    }
    else
    {
        DestroyScreen(view); // isClosing stays true: OnExit may close or open this screen again
        std::erase_if(_uis, [&](const Entry& other) { return other.view == view; });
    }
    SortUIStack(true);
    if (callback)
        callback();
}

void UIKit::DestroyScreen(const Ref<UIView>& view)
{
    // Back only closes the topmost route. The navigator drops other routes when their screens are destroyed.
    sdk::Navigator& navigator = sdk::Navigator::Instance();
    if (navigator.IsOnTop(view->RoutePath()))
        navigator.Back({});

    LogKit::Guard([&] { view->Exit(); });
    view->node.Destroy();
    App::Res->ReleaseAsset(view->_screen.attribute.path, "", false);
    // Makes Update unload unused assets in a later frame, once for several screens closed in the
    // same frame.
    _pendingUnloadUnusedAssetsFrame = Clock::FrameNumber();
}

// The topmost shown screen gets the call, and those below it don't.
void UIKit::CloseTop()
{
    std::vector<Entry> stack = Stack();
    for (size_t i = stack.size(); i-- > 0;)
        if (stack[i].view->node.Shown())
            return stack[i].view->DeviceBack();
}

void UIKit::CloseAll()
{
    // Empties _uis first: an OnExit called below finds none of the old screens, and those it opens
    // go to the new list.
    std::vector<Entry> screens = std::exchange(_uis, {});
    for (size_t i = screens.size(); i-- > 0;)
        if (screens[i].view)
            DestroyScreen(screens[i].view);
    _opening.clear(); // last, as OnExit may have opened screens
    _abandonedRequests = _openCount;
}

// ---------------------------------------------------------------- the stack

// Returns for each screen whether those above hide it, by the rule that is described at UIKit.
static std::vector<bool> FindCovered(const std::vector<UILayer>& stack)
{
    std::vector<bool> covered(stack.size());
    // Goes down from the top screen, which is uncovered. Layers 1, 1, 3, 3 from bottom to top give
    // covered, uncovered, covered, uncovered: the upper 3 hides the lower one, and the upper 1
    // stays visible beneath them. Layers 2, 1 give covered, uncovered, as a later screen also
    // hides one on a higher layer.
    for (size_t i = stack.size(); i-- > 1;)
        covered[i - 1] = covered[i] ? stack[i] == stack[i - 1] : stack[i] <= stack[i - 1];
    return covered;
}

static void PlaceInLayer(Node& screen, const std::string& layer, int order)
{
    if (screen.layer == layer && screen.order == order)
        return;
    screen.layer = layer;
    screen.order = order;
    LogKit::I(Format("<color=orange> Add Canvas for [{0}]  -> {1} </color>", screen.name, order));
}

// Updates the draw order and visibility of all screens. After a close, uncovered screens are refreshed.
// Their OnRefresh may open or close others, which calls this function again; the outer call then no longer
// changes any visibility.
void UIKit::SortUIStack(bool isClose)
{
    std::ranges::sort(_uis, {}, &Entry::openRequest);
    const std::vector<Entry> stack = Stack();
    std::vector<UILayer> layers;
    std::map<UILayer, int> counts;
    for (const Entry& entry : stack)
    {
        UILayer layer = layers.emplace_back(entry.screen.attribute.uiLayer);
        PlaceInLayer(entry.view->node, ToText(layer), OrdersPerScreen * counts[layer]++);
    }

    const std::vector<bool> covered = FindCovered(layers);
    const int sort = ++_sortCount;
    if (!stack.empty())
        sdk::Navigator::Instance().BringToTop(stack.back().view);
    for (size_t i = stack.size(); i-- > 0;)
    {
        const Ref<UIView>& view = stack[i].view;
        if (!view)
            continue;
        if (covered[i])
        {
            // Closing screens stay visible for their exit animation, and those on TopLayer even
            // when covered.
            if (sort == _sortCount && layers[i] != UILayer::TopLayer && !stack[i].isClosing)
                view->node.Hide();
            continue;
        }
        // A close refreshes these, except a visible one that was opened right after one on a higher layer.
        bool stays = i > 0 && layers[i] < layers[i - 1] && view->node.Shown();
        if (isClose && !stays)
            LogKit::Guard([&] { view->Refresh(); });
        // Refresh may have destroyed the view.
        if (sort == _sortCount && view)
            view->node.Show();
    }
}

std::vector<UIKit::Entry> UIKit::Stack() const
{
    std::vector<Entry> stack = _uis;
    // Leaves out screens that Remove has just hidden. The rest keep the order of _uis, which
    // SortUIStack sorts from bottom to top.
    std::erase_if(stack, [](const Entry& entry) { return entry.isHiddenByClose || !entry.view; });
    return stack;
}

// Also finds screens that Remove has hidden, unlike Stack. The pointer goes into _uis and must not
// be used after entries are added or erased.
const UIKit::Entry* UIKit::Find(const ScreenClass& screen) const
{
    for (const Entry& entry : _uis)
        if (entry.screen == screen && entry.view)
            return &entry;
    return nullptr;
}

Ref<UIView> UIKit::GetTopUI() const
{
    std::vector<Entry> stack = Stack();
    for (size_t i = stack.size(); i-- > 0;)
        if (stack[i].view->node.Visible())
            return stack[i].view;
    return nullptr;
}

bool UIKit::IsShowUIByLayer(UILayer layer) const
{
    return IsShowUIByLayers({layer});
}

bool UIKit::IsShowUIByLayers(const std::vector<UILayer>& layers) const
{
    return std::ranges::any_of(Stack(), [&](const Entry& entry) {
        return std::ranges::count(layers, entry.screen.attribute.uiLayer) && entry.view->node.Visible();
    });
}

void UIKit::Update()
{
    // A negative number means that nothing is pending.
    if (_pendingUnloadUnusedAssetsFrame < 0 || _pendingUnloadUnusedAssetsFrame == Clock::FrameNumber())
        return;
    _pendingUnloadUnusedAssetsFrame = -1;
    App::Res->UnloadUnusedAssets();
}

} // namespace game
