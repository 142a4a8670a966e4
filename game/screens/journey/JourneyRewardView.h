#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/JourneyModel.h"

namespace game
{

class CoinBarView;

// A gift of the Journey: the box comes, opens, and shows what is inside. With one tap all of it is the
// player's; what then flies to its place only shows that.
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
    struct RewardItem
    {
        Ref<Node> node;
        PropConfig::PropType type;
        int count;
    };

    void OnEnter() override;
    Task Offer();
    Task Take();
    Task FlyCoins(RewardItem item);
    Task FlyProp(RewardItem item, float delay);

    const Ref<Node> _claim = Child("btn_claim");
    std::vector<RewardItem> _rewardItems;
};

} // namespace game
