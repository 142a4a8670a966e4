/*
 * Shows the balance minus the coins in flight, so that a reward already in the balance seems to
 * arrive with its animation. OpenRewardCoinFlyView announces the flight through OnCoinFlyChange;
 * the fly view then sends falling counts down to 0, and the number rises with each.
 */
#include "game/screens/coins/CoinBarView.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/ui/UIKit.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/PlayerData.h"
#include "game/screens/coins/JourneyRewardCoinFlyView.h"
#include <algorithm>

namespace game
{

using namespace EventDefines;

CoinBarView::CoinBarView()
{
    App::Event->AddEvent(OnCoinChange, this, &CoinBarView::ShowCoins);
    App::Event->AddEvent(OnCoinFlyChange, this, &CoinBarView::SetFlyingCoins);
    ShowCoins();
}

void CoinBarView::SetFlyingCoins(int stillFlying)
{
    // With 100 coins announced, going from 0 to 100 only stores the count; going from 100 to 75
    // means 25 have landed and nudges the number.
    bool hasLanded = stillFlying < std::exchange(_flying, stillFlying);
    ShowCoins();
    if (hasLanded)
        _number->Play("nudge");
}

void CoinBarView::ShowCoins()
{
    // A balance of 1240 with 40 coins flying shows as 1200. The lower limit keeps the number from
    // going negative if more are flying than the balance holds.
    _number->text =
        LocalizationUtil::GroupDigits(std::max(PlayerData::Instance().CoinData.Coin() - _flying, 0));
}

// The coins are already in the balance: if the animation can't be shown, the coin bar is updated at once.
static Task Fly(JourneyRewardCoinFlyView::Args flight)
{
    // Copied before `flight` is moved away, as the fallback below still needs it.
    std::function<void()> callback = flight.callback;
    try
    {
        if (co_await App::UI->OpenAsync<JourneyRewardCoinFlyView>(std::move(flight)))
            co_return;
    }
    catch (const std::exception& error)
    {
        LogKit::Exception(error);
    }
    App::Event->DispatchEvent(OnCoinFlyChange, 0);
    if (callback)
        callback();
}

void CoinBarView::OpenRewardCoinFlyView(int flyCoin, Vec2 from, bool canInterrupt,
                                        std::function<void()> callback)
{
    if (flyCoin > 0)
    {
        // Sent before the view is open, so the bar already holds the new coins back while it
        // loads.
        App::Event->DispatchEvent(OnCoinFlyChange, flyCoin);
        Fly({flyCoin, from, CoinIconPosition(), canInterrupt, std::move(callback)});
    }
    else if (callback)
        callback();
}

} // namespace game
