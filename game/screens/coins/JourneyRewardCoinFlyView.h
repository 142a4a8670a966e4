#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Animation of coins that fly into a coin bar, which counts up as they land. It doesn't change the balance;
// OnCoinFlyChange tells the coin bar how many coins are still flying.
class JourneyRewardCoinFlyView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{
        UILayer::TopLayer, "Assets/QNGame/Bundles/Prefab/JourneyRewardCoinFlyView.prefab"};

    struct Args
    {
        int coins = 0;
        Vec2 from, to;             // world positions: the coin bar may be destroyed meanwhile
        bool canInterrupt = false; // a tap anywhere ends the animation
        std::function<void()> callback;

        void Fields(auto& field) { field("coins", coins); }
    } args;

private:
    void ScriptGenerator() override { Play(); }
    void OnRefresh() override;

    Task Play();
    Task FlyAll(Args flight);
    void ShowAmount(int coins, Vec2 from);
    Task Fly(std::vector<Vec2> path, int stillFlying);

    const Ref<Node> _mask = Child("img_bg_mask");
    const Ref<Node> _coin = Child("obj_coin"); // hidden template for the flying coins
    const Ref<Node> _amount = Child("obj_amount");
    Task _amountAnimation;
    std::vector<std::function<void()>> _callbacks; // of all animations since the view was opened
};

} // namespace game
