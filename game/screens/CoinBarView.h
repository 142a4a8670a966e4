#pragma once

#include "framework/core/Names.h"

namespace game
{

// The player's coins, as several screens show them: without those that are still flying towards it.
class CoinBarView : public Component
{
public:
    CoinBarView();

private:
    void LandCoins(int stillFlying);
    void ShowCoins();

    const Ref<Node> _number = Child("txt_coin");
    int _flying = 0;
};

} // namespace game
