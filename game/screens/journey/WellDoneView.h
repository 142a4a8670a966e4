#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// A level of the Journey is cleared: a moment of joy, which a touch ends. Then comes the reward.
class WellDoneView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/WellDoneView.prefab"};

private:
    void OnEnter() override;
    Task LeadToReward();
};

} // namespace game
