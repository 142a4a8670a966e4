#pragma once

#include "framework/ui/UIView.h"
#include "game/player/InGameData.h"

namespace game
{

// Result popup of a lost Journey level: shows the reward that is missed, and offers a retry.
class LoseMoneyView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/LoseMoneyView.prefab"};

    struct Args
    {
        std::shared_ptr<InGameData> game; // the game whose result is shown
    } args;

private:
    void OnEnter() override;
    void ShowReward();
};

} // namespace game
