/*
 * Keeps a coin label at the balance minus the coins still in flight, redrawn whenever either is
 * reported as changed.
 */
#include "game/screens/CoinBarView.h"

#include "framework/App.h"
#include "game/flow/EventDefines.h"
#include "game/flow/PlayerData.h"
#include <algorithm>

namespace game
{

CoinBarView::CoinBarView()
{
    App::Event->AddEvent(EventDefines::OnCoinChange, this, &CoinBarView::ShowCoins);
    App::Event->AddEvent(EventDefines::OnCoinFlyChange, this, &CoinBarView::LandCoins);
    ShowCoins();
}

void CoinBarView::LandCoins(int stillFlying)
{
    // A count below the last one means coins arrived: 10 to 7 nudges, 0 to 10 doesn't. The
    // exchange also stores the new count before ShowCoins reads it.
    bool hasLanded = stillFlying < std::exchange(_flying, stillFlying);
    ShowCoins();
    if (hasLanded)
        _number->Play("nudge");
}

void CoinBarView::ShowCoins()
{
    _number->text = ToText(std::max(PlayerData::Instance().CoinData.Coin() - _flying, 0));
}

} // namespace game
