#pragma once

#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
#include "engine/values/Format.h"
#include "framework/ui/UIView.h"

namespace game
{

// Opens and closes screens and keeps them in a stack, sorted by the latest request to open each. A screen
// hides the one below it if that is on the same UILayer or on a higher one. A hidden screen still hides the
// one below it if both are on the same layer. Screens on TopLayer and closing screens are never hidden.
class UIKit : public Service
{
public:
    UIKit();

    Ref<Node> GetUIRoot(); // parent node of all screens: "UIRoot/Root" in the app's FirstScene.json

    // Returns null if the screen is already being opened, has no template or closes before it appears;
    // throws if it can't be created. If it is already open, it moves to the top and is refreshed; without
    // `args` it keeps its previous ones. If it is closing, it is opened again afterwards.
    template <class Screen> Future<Ref<Screen>> OpenAsync()
    {
        co_return As<Screen>(co_await Open(ScreenClass::Of<Screen>(), {}));
    }
    template <class Screen> Future<Ref<Screen>> OpenAsync(typename Screen::Args args)
    {
        co_return As<Screen>(co_await Open(ScreenClass::Of<Screen>(), ParamsOf<Screen>(std::move(args))));
    }

    // The same within the call, which waits until the template is loaded. Also returns null while the screen
    // closes: only OpenAsync can open it again then.
    template <class Screen> Ref<Screen> OpenSync()
    {
        return As<Screen>(OpenNow(ScreenClass::Of<Screen>(), {}));
    }
    template <class Screen> Ref<Screen> OpenSync(typename Screen::Args args)
    {
        return As<Screen>(OpenNow(ScreenClass::Of<Screen>(), ParamsOf<Screen>(std::move(args))));
    }

    // `callback` is called when the screen has closed, and never if it wasn't open. It must capture objects
    // as Refs, never `this`.
    template <class Screen> void Close(std::function<void()> callback = {})
    {
        Remove(ScreenClass::Of<Screen>(), std::move(callback));
    }
    void CloseTop(); // sends the back key to the topmost screen
    void CloseAll(); // immediately, without exit animations; abandons all calls of OpenAsync that still run

    template <class Screen> Ref<Screen> GetUI() const
    {
        const Entry* entry = Find(ScreenClass::Of<Screen>());
        return entry ? As<Screen>(entry->view) : nullptr;
    }
    Ref<UIView> GetTopUI() const; // the topmost visible screen, or null

    bool IsShowUIByLayer(UILayer layer) const; // is any screen on this layer visible?
    bool IsShowUIByLayers(const std::vector<UILayer>& layers) const;

    // If it returns true, SafeAreaSizer keeps 7.7% of the width free on both sides of each screen, for nodes
    // that have an AdaptComp with "adaptPad". An app can set it to AdaptUtil::IsTablet.
    std::function<bool()> IsTablet;

    // Reserves this height at the bottom of the screen, in canvas units, for example for a banner ad. Screen
    // templates leave 150 units free there; if more is needed, all screens are scaled down. Call it again
    // when the device is resized.
    void ReserveBottom(float height);

    void Update();

private:
    // The arguments of OpenAsync, independent of the screen class.
    struct Params
    {
        std::function<void(UIView&)> setArgs; // empty: the screen keeps its previous ones
        std::string logText;                  // the arguments as text
    };
    template <class Screen> static Params ParamsOf(typename Screen::Args args);
    template <class Screen> static Ref<Screen> As(const Ref<UIView>& view)
    {
        return view ? view->node.Get<Screen>() : nullptr;
    }

    struct Entry
    {
        ScreenClass screen;
        Ref<UIView> view;
        int openRequest = 0; // sequence number of the latest request to open it
        bool isClosing = false;
        bool isHiddenByClose = false; // closed with hideWhenRemove: hidden and not in the stack
    };

    Future<Ref<UIView>> Open(ScreenClass screen, Params params);
    Ref<UIView> OpenNow(const ScreenClass& screen, const Params& params);
    Ref<UIView> OpenAgain(Entry& entry, const Params& params, int openRequest);
    bool CanLoad(const ScreenClass& screen) const;
    Ref<UIView> OpenAfterLoad(const ScreenClass& screen, const Params& params, int openRequest);
    void SetArgs(UIView& view, const Params& params);
    Task Remove(ScreenClass screen, std::function<void()> callback);
    void DestroyScreen(const Ref<UIView>& view);

    void SortUIStack(bool isClose);
    std::vector<Entry> Stack() const;
    const Entry* Find(const ScreenClass& screen) const;
    Entry* Find(const ScreenClass& screen) { return const_cast<Entry*>(std::as_const(*this).Find(screen)); }

    std::vector<Entry> _uis;           // sorted by openRequest, topmost last
    std::vector<ScreenClass> _opening; // their templates are being loaded
    int _openCount = 0;
    int _abandonedRequests = 0; // CloseAll has abandoned all open requests up to this number
    Ref<Node> _uiRoot;
    int _sortCount = 0;
    long _pendingUnloadUnusedAssetsFrame = -1; // frame of the last destroyed screen; -1: none
};

template <class Screen> UIKit::Params UIKit::ParamsOf(typename Screen::Args args)
{
    Params params;
    auto field = [&](const char*, auto& member) { params.logText += " {" + ToText(member) + "}"; };
    if constexpr (requires { args.Fields(field); })
        args.Fields(field);
    params.setArgs = [args = std::move(args)](UIView& view) { static_cast<Screen&>(view).args = args; };
    return params;
}

} // namespace game
