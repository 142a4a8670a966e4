/*
 * Declares the popup for the Classic top scores, with a table that links each mode to its tab
 * button.
 */
#pragma once

#include "framework/ui/UIView.h"
#include "game/player/GameTypes.h"

namespace game
{

// Popup with the player's top scores in each Classic mode.
class StatisticsView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/StatisticsView.prefab"};

private:
    void OnEnter() override;
    void OnExit() override;
    void ShowMode(ENumGameMode mode);

    struct Tab
    {
        ENumGameMode mode;
        Ref<Node> button;
    };
    // ShowMode and the tap listeners both loop over this table, so a further mode needs an entry
    // here and a larger array size.
    const Tab _tabs[3]{{ENumGameMode::Easy, Child("obj_tab_1")},
                       {ENumGameMode::Normal, Child("obj_tab_2")},
                       {ENumGameMode::Hard, Child("obj_tab_3")}};
};

} // namespace game
