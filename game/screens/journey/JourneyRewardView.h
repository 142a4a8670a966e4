#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/JourneyModel.h"

namespace game
{

class CoinBarView;

// Popup that opens a gift of the Journey. The claim button grants all of it at once; the items that then fly
// to their places are only an animation.
class JourneyRewardView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::TopLayer,
                                               "Assets/QNGame/Bundles/Prefab/JourneyRewardView.prefab"};

    struct Args
    {
        JourneyLevelRewardData reward;
        Vec2 giftFrom;   // world position at which the box starts
        Vec2 propTarget; // world position to which props fly
        Ref<CoinBarView> coins;
        std::function<void()> callback; // called when the popup has closed
    } args;

private:
    struct RewardItem
    {
        Ref<Node> node;
        PropConfig::PropType type;
        int count;
    };

    void OnEnter() override;
    Task OpenGift();
    Task Claim();
    Task FlyCoins(RewardItem item, float delay);
    Task FlyProp(RewardItem item, float delay);

    const Ref<Node> _claimButton = Child("btn_claim");
    std::vector<RewardItem> _rewardItems;
};

} // namespace game
