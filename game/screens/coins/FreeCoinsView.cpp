/*
 * Runs the popup that offers coins for a rewarded ad. ShowOffer redraws it from the current state:
 * on entering, on a refresh, and when the remote config or the availability of ads changes. A tap
 * on the ad button runs WatchAd, which leaves the grant to a callback, then flies the coins into
 * the coin bar and closes the popup.
 */
#include "game/screens/coins/FreeCoinsView.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/DEZIroReduvav.h"
#include "game/player/CoinLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/coins/AdButton.h"
#include "game/screens/coins/CoinBarView.h"

namespace game
{

using LocalizationUtil::GroupDigits;
using LocalizationUtil::Translate;

void FreeCoinsView::OnEnter()
{
    Utility::UIButton::AddButtonListener(Child("btn_close"), this, [] {
        StatisticsManager::LogAdCoinsClick("close");
        App::UI->Close<FreeCoinsView>();
    });
    // WatchAd is static and gets a Ref instead of using `this`, because its task may outlive the
    // popup.
    Child<AdButton>("btn_UseHammerCount")->watch = [this] { return WatchAd(this); };
    App::Event->AddEvent(EventDefines::OnRemoteConfigFetched, this, &FreeCoinsView::ShowOffer);
    DEZIroReduvav::Instance().availabilityChanged.Connect(this, &FreeCoinsView::ShowOffer);
    StatisticsManager::LogAdCoinsImp(args.subPath);
    ShowOffer();
}

void FreeCoinsView::ShowOffer()
{
    int reward = RemoteConfigManager::Instance().economy.ad_reward;
    int coins = PlayerData::Instance().CoinData.Coin();
    bool canWatch = DEZIroReduvav::Instance().CanShowRewardAd();
    Child("txt_title")->text = Translate(canWatch ? "k_free_coins" : "k_no_coins_title");
    // Without an ad this compares balance and price, such as 120/300.
    Child("txt_CoinValue")->text =
        canWatch ? GroupDigits(reward) : GroupDigits(coins) + "/" + GroupDigits(args.price);
    Child("txt_Tip")->text = Translate(canWatch ? "k_free_coins_ad_tip" : "k_no_coins", GroupDigits(reward));
    Child("btn_UseHammerCount")->Show(canWatch);
}

// A player who has watched the ad gets the coins, even if the popup was closed meanwhile.
Task FreeCoinsView::WatchAd(Ref<FreeCoinsView> popup)
{
    StatisticsManager::LogAdCoinsClick("watch");
    // Read once before the ad, so a config fetched meanwhile can't make the coins that fly differ
    // from those granted.
    const int coins = RemoteConfigManager::Instance().economy.ad_reward;
    // Captures the amount alone, so it can still run when the popup is gone.
    auto grantReward = [coins] {
        if (!CoinLogic::TryAddCoin(coins, "FreeCoinsView", "ads", ""))
            LogKit::W("[FreeCoinsView] Grant ad coin reward failed.");
    };
    const bool isEarned = co_await DEZIroReduvav::Instance().ShowRewardedAd("game_add_coin", grantReward);
    // Skips only the animation and the closing; granting the coins is up to grantReward.
    if (!isEarned || popup.IsNullOrDestroyed())
        co_return;
    // Both ends of the flight are read as world positions here, before the popup that holds the
    // nodes closes.
    popup->Child<CoinBarView>("obj_coin")
        ->OpenRewardCoinFlyView(coins, popup->Child("trans_CoinIcon")->WorldPosition());
    App::UI->Close<FreeCoinsView>();
}

} // namespace game
