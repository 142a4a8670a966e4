#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Shows coins on their way into a coin bar, which counts up as they land. The player has them already: this
// only tells how many are still in the air.
class JourneyRewardCoinFlyView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{
        UILayer::TopLayer, "Assets/QNGame/Bundles/Prefab/JourneyRewardCoinFlyView.prefab"};

    struct Args
    {
        int coins = 0;
        Vec2 from, to;             // in the world: the coin bar may be gone before they land
        bool canInterrupt = false; // by a tap anywhere
        bool showsAmount = true;
        std::function<void()> callback;
    } args;

private:
    void ScriptGenerator() override { Play(); }
    void OnRefresh() override;

    Task Play();
    Task FlyAll(Args flight);
    Task Fly(std::vector<Vec2> way, int stillFlying);

    const Ref<Node> _mask = Child("img_bg_mask");
    const Ref<Node> _coin = Child("obj_coin"); // hidden: those that fly are copies
    const Ref<Node> _amount = Child("obj_amount");
    std::vector<std::function<void()>> _callbacks; // of all flights since it was opened
};

} // namespace game
