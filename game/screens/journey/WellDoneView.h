#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/InGameData.h"

namespace game
{

// A level of the Journey is cleared: a moment of joy, which a touch ends. Then comes the reward.
class WellDoneView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/WellDoneView.prefab"};

    struct Args
    {
        std::shared_ptr<InGameData> game; // that it is the result of
    } args;

private:
    void OnEnter() override;
    Task LeadToReward();
};

} // namespace game
