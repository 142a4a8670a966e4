#pragma once

#include "framework/core/Names.h"

namespace game
{

// The player's coins, as several screens show them: without those that are still flying towards it. A press
// tells how to get more.
class CoinBarView : public Component
{
public:
    CoinBarView();

    // Lets coins that the player has just been given fly here from a point in the world. The callback comes
    // when the last has landed or a tap has ended it, and at once when there is nothing to fly.
    void OpenRewardCoinFlyView(int flyCoin, Vec2 from, bool canInterrupt = true,
                               std::function<void()> callback = {}, bool showsAmount = true);

    Vec2 CoinIconPosition() const { return _icon->WorldPosition(); }

private:
    void LandCoins(int stillFlying);
    void ShowCoins();

    const Ref<Node> _icon = Child("obj_coinIcon_01");
    const Ref<Node> _number = Child("txt_coin");
    int _flying = 0;
};

} // namespace game
