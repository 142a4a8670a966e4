#pragma once

#include "framework/ui/UIView.h"
#include "game/player/GameTypes.h"

namespace game
{

// The main menu: a page for each tab, the tab bar below it, settings and coins above.
class MainBarView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::SceneLayer,
                                               "Assets/QNGame/Bundles/Prefab/MainBarView.prefab"};

    struct Args
    {
        EMainBarMode mode = EMainBarMode::None; // None: the tab that was open last

        void Fields(auto& field) { field("mode", mode); }
    } args;

private:
    void OnEnter() override;
    void ShowTab(EMainBarMode mode);
    void ShowLocks();
    void OpenSettings();

    struct Tab
    {
        EMainBarMode mode;
        Ref<Node> button, page;
    };
    const Tab _tabs[2]{{EMainBarMode::Classic, Child("btn_classic"), Child("ClassicView")},
                       {EMainBarMode::Journey, Child("btn_journey"), Child("JourneyView")}};
};

} // namespace game
