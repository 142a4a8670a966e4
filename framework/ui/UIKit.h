#pragma once

#include "engine/core/Format.h"
#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "framework/ui/UIView.h"

namespace game
{

// The stack of screens, in the order in which they were asked for last. A screen hides the one below it when
// both are on one layer, or when that one belongs higher up; the hiding goes on down through screens of one
// layer. The top layer is never hidden, nor is a screen that is on its way out.
class UIKit : public Service
{
public:
    UIKit();

    Ref<Node> GetUIRoot(); // the parent of all screens

    // None when it is just being opened, or can't be. One that is open already comes to the top and is
    // refreshed; without arguments it keeps those that it has. One that is closing is opened anew.
    template <class Screen> Later<Ref<Screen>> OpenAsync()
    {
        Ref<UIView> view = co_await Open(ScreenClass::Of<Screen>(), {});
        co_return view ? view->node.Get<Screen>() : nullptr;
    }
    template <class Screen> Later<Ref<Screen>> OpenAsync(typename Screen::Args args)
    {
        Ref<UIView> view = co_await Open(ScreenClass::Of<Screen>(), ParamsOf<Screen>(std::move(args)));
        co_return view ? view->node.Get<Screen>() : nullptr;
    }

    // `callback` comes when it is gone, and never when there was nothing to close.
    template <class Screen> void Close(std::function<void()> callback = {})
    {
        Remove(ScreenClass::Of<Screen>(), std::move(callback));
    }
    void CloseTop(); // hands the back key to the topmost screen
    void CloseAll(); // at once, without animations

    template <class Screen> Ref<Screen> GetUI() const
    {
        const Entry* entry = Find(ScreenClass::Of<Screen>());
        return entry && entry->view ? entry->view->node.Get<Screen>() : nullptr;
    }
    Ref<UIView> GetTopUI() const; // that can be seen

    bool IsShowUIByLayer(UILayer layer) const; // is any screen of it to be seen?
    bool IsShowUIByLayers(const std::vector<UILayer>& layers) const;

    std::function<bool()> IsTablet; // when set and true, screens keep clear of the sides, too

    // Keeps so much of the lower edge free, in canvas units. Screens are drawn for 150; for more they shrink.
    void LeaveFree(float height);

    void Update();

private:
    // What a screen is opened with.
    struct Params
    {
        std::function<void(UIView&)> hand; // none: nothing new
        std::string texts;                 // for the log
    };
    template <class Screen> static Params ParamsOf(typename Screen::Args args);

    struct Entry
    {
        ScreenClass screen;
        Ref<UIView> view;
        int asked = 0; // the number of the request that brought it to its place
        bool isClosing = false;
        bool isPutAway = false; // closed, but only hidden: it takes no part in the stack
    };

    Later<Ref<UIView>> Open(ScreenClass screen, Params params);
    Ref<UIView> OpenAfterLoad(const ScreenClass& screen, const Params& params, int asked);
    void Hand(UIView& view, const Params& params);
    Task Remove(ScreenClass screen, std::function<void()> callback);
    void End(const Ref<UIView>& view);

    void SortUIStack(bool isClose);
    std::vector<Entry> Stack() const;
    const Entry* Find(const ScreenClass& screen) const;
    Entry* Find(const ScreenClass& screen) { return const_cast<Entry*>(std::as_const(*this).Find(screen)); }

    std::vector<Entry> _uis; // the topmost last
    std::vector<ScreenClass> _uiOpenning;
    int _asks = 0;
    Ref<Node> _uiRoot;
    int _sorts = 0;
    long _pendingUnloadUnusedAssetsFrame = -1; // in which screens were destroyed last
};

template <class Screen> UIKit::Params UIKit::ParamsOf(typename Screen::Args args)
{
    Params params;
    auto field = [&](const char*, auto& member) { params.texts += " {" + ToText(member) + "}"; };
    if constexpr (requires { args.Fields(field); })
        args.Fields(field);
    params.hand = [args = std::move(args)](UIView& view) { static_cast<Screen&>(view).args = args; };
    return params;
}

} // namespace game
