#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Shows the coin balance, without the coins that are still flying to it.
class CoinBarView : public Component
{
public:
    CoinBarView();

    // Animates coins that the player has just got: they fly here from a world position. `callback` runs when
    // the last one has landed or a tap has ended the animation, and at once if there are none.
    void OpenRewardCoinFlyView(int flyCoin, Vec2 from, bool canInterrupt = true,
                               std::function<void()> callback = {});

    Vec2 CoinIconPosition() const { return _icon->WorldPosition(); }

private:
    void SetFlyingCoins(int stillFlying);
    void ShowCoins();

    const Ref<Node> _icon = Child("obj_coinIcon_01");
    const Ref<Node> _number = Child("txt_coin");
    int _flying = 0;
};

} // namespace game
