/*
 * Pays out a won Journey level: the normal reward through the continue button, or a larger one
 * after a rewarded ad. OnEnter fills the popup and connects both buttons; ShowReward sets the
 * amounts, again when the remote config arrives, and ShowOffer decides whether the ad button is
 * visible. Both ways of paying meet in Claim, where _isClaimed stops a second payment. The game in
 * args can end while the popup is open, so Claim checks it before it pays.
 */
#include "game/screens/journey/WinMoneyView.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/DEZIroReduvav.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/player/CoinLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/coins/AdButton.h"
#include "game/screens/journey/DifficultyStyle.h"

namespace game
{

using LocalizationUtil::GroupDigits;
using LocalizationUtil::Translate;

// True if the game of this popup has ended meanwhile. Then there is no reward to pay, and the popup closes.
bool WinMoneyView::IsStale(const std::string& reason) const
{
    if (GameLogic::Instance().IsRunning(args.game))
        return false;
    LogKit::W("WinMoneyView settlement context is stale. reason=" + reason);
    App::UI->Close<WinMoneyView>();
    return true;
}

void WinMoneyView::OnEnter()
{
    if (IsStale("enter"))
        return;
    const ENumGameMode mode = args.game->Mode;
    DifficultyStyle::ShowChildFor(Child("title"), mode)->Child("txt_title")->text =
        Translate("k_journey_level_desc", args.game->Stage);
    DifficultyStyle::ShowChildFor(Child("obj_flower"), mode);
    DifficultyStyle::ShowChildFor(Child("fx_glow"), mode);
    Child("txt_Hard")->Show(mode == ENumGameMode::Hard);
    Child("txt_SuperHard")->Show(mode == ENumGameMode::SuperHard);
    Child("badge_factor")->Show(IsHard(mode));
    Child<AdButton>("btn_AdGet")->watch = [this] { return WatchAd(this); };
    Utility::UIButton::AddButtonListener(Child("btn_Continue"), this, [this] {
        StatisticsManager::LogLevelRewardClick(*args.game, false);
        if (Claim(false, "claim"))
            JourneyLogic::Instance().ContinueAfterWin();
    });
    // The config contains ad_multiplier, so a fetch while the popup is open can change the factor
    // shown and whether an ad is offered at all.
    App::Event->AddEvent(EventDefines::OnRemoteConfigFetched, this, &WinMoneyView::ShowReward);
    ShowReward();
}

void WinMoneyView::ShowReward()
{
    Child("txt_factor")->text = DifficultyStyle::RewardFactorOf(args.game->Mode);
    Child("txt_multiplier")->text =
        Translate("k_symbol_num", "×", RemoteConfigManager::Instance().economy.ad_multiplier);
    Child("txt_CoinValue")->text = GroupDigits(CoinLogic::CalculateLevelReward(args.game->Mode, false));
    Child("txt_AdCoinValue")->text = GroupDigits(CoinLogic::CalculateLevelReward(args.game->Mode, true));
    ShowOffer();
}

void WinMoneyView::ShowOffer()
{
    Child("btn_AdGet")
        ->Show(RemoteConfigManager::Instance().economy.ad_multiplier > 0 &&
               DEZIroReduvav::Instance().CanShowRewardAd());
}

// The game continues in any case; without a complete ad, the player gets the normal reward. Some ad networks
// report a complete ad only after it has closed: then the difference is paid.
Task WinMoneyView::WatchAd(Ref<WinMoneyView> popup)
{
    if (popup->_isClaimed) // the popup stays open until the next level is loaded
        co_return;
    StatisticsManager::LogLevelRewardClick(*popup->args.game, true);
    // Otherwise a tap during the ad could claim the normal reward, and Claim would then refuse the
    // larger one.
    popup->Child("btn_Continue")->clickable = false;
    const ENumGameMode mode = popup->args.game->Mode;
    // Computed before the ad, because a late report may come when the popup is gone. If the normal
    // reward is 20 and the one with the ad 60, the late report adds 40, for 60 in total.
    const int bonus =
        CoinLogic::CalculateLevelReward(mode, true) - CoinLogic::CalculateLevelReward(mode, false);
    // Shared, because grantReward holds its own copies of what it captures and must still see the
    // value that is set after the ad.
    auto hasNormalReward = std::make_shared<bool>(false);
    auto grantReward = [=] {
        if (*hasNormalReward)
            CoinLogic::TryAddCoin(bonus, "WinMoneyView", "level_double", "");
        else if (popup)
            popup->Claim(true, "ad_result");
    };
    const bool isEarned = co_await DEZIroReduvav::Instance().ShowRewardedAd("level_double", grantReward);
    if (!isEarned)
        *hasNormalReward = popup && popup->Claim(false, "ad_result");
    // The wait may have outlasted the popup or its game, so both are tested again before moving
    // on.
    if (popup && (isEarned || *hasNormalReward) && GameLogic::Instance().IsRunning(popup->args.game))
        JourneyLogic::Instance().ContinueAfterWin();
}

bool WinMoneyView::Claim(bool isDoubled, const std::string& reason)
{
    // The flag is set before anything else happens, so a second call returns false without paying
    // or closing the popup. It stays set even if the game turns out to be stale.
    if (std::exchange(_isClaimed, true) || IsStale(reason))
        return false;
    JourneyLogic::Instance().ClaimReward(isDoubled);
    return true;
}

} // namespace game
