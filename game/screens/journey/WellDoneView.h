#pragma once

#include "framework/ui/UIView.h"
#include "game/player/InGameData.h"

namespace game
{

// Celebration after a cleared Journey level, which a tap ends early. Then it opens WinMoneyView.
class WellDoneView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/WellDoneView.prefab"};

    struct Args
    {
        std::shared_ptr<InGameData> game; // the game whose result is shown
    } args;

private:
    void OnEnter() override;
    Task OpenRewardPopup();
};

} // namespace game
