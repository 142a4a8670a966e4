#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/JourneyModel.h"

namespace game
{

class CoinBarView;

// A gift of the Journey: the box comes, opens, and gives what is inside to the player, who takes it.
class JourneyRewardView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::TopLayer,
                                               "Assets/QNGame/Bundles/Prefab/JourneyRewardView.prefab"};

    struct Args
    {
        JourneyLevelRewardData reward;
        Vec2 giftFrom;   // in the world: where the box starts
        Vec2 propTarget; // where props fly to
        Ref<CoinBarView> coins;
        std::function<void()> callback; // when it is gone
    } args;

private:
    void OnEnter() override;
};

} // namespace game
