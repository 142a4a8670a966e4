#include "game/screens/coins/FreeCoinsView.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/player/CoinLogic.h"
#include "game/flow/player/RemoteConfigManager.h"
#include "game/screens/coins/AdButton.h"
#include "game/screens/coins/CoinBarView.h"
#include "game/screens/common/LocalizationUtil.h"
#include "game/services/DEZIroReduvav.h"
#include "game/services/StatisticsManager.h"

namespace game
{

void FreeCoinsView::OnEnter()
{
    Utility::UIButton::AddButtonListener(Child("btn_close"), this, [] {
        StatisticsManager::LogAdCoinsClick("close");
        App::UI->Close<FreeCoinsView>();
    });
    Child<AdButton>("btn_UseHammerCount")->watch = [this] { return Earn(this); };
    StatisticsManager::LogAdCoinsImp(args.subPath);
    ShowOffer();
}

void FreeCoinsView::ShowOffer()
{
    int coins = RemoteConfigManager::Instance().economy.ad_reward;
    bool canWatch = DEZIroReduvav::Instance().CanShowRewardAd();
    Child("txt_CoinValue")->text = LocalizationUtil::GroupDigits(coins);
    Child("txt_CoinValue")->Show(canWatch);
    Child("txt_Tip")->text =
        LocalizationUtil::Translate(canWatch ? "k_free_coins_ad_tip" : "k_no_coins", coins);
}

// Who has watched it gets the coins, even when the popup was closed meanwhile.
Task FreeCoinsView::Earn(Ref<FreeCoinsView> popup)
{
    StatisticsManager::LogAdCoinsClick("watch");
    bool isEarned = co_await DEZIroReduvav::Instance().ShowRewardedAd("game_add_coin");
    if (!isEarned)
        co_return;
    int coins = RemoteConfigManager::Instance().economy.ad_reward;
    if (!CoinLogic::TryAddCoin(coins, "FreeCoinsView", "ads", ""))
        co_return LogKit::W("[FreeCoinsView] Grant ad coin reward failed.");
    if (popup.Ending())
        co_return;
    popup->Child<CoinBarView>("obj_coin")
        ->OpenRewardCoinFlyView(coins, popup->Child("trans_CoinIcon")->WorldPosition());
    App::UI->Close<FreeCoinsView>();
}

} // namespace game
