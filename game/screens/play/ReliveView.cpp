/*
 * Offers the player a way to go on with a hammer and reports the outcome through args.callback.
 * ShowOffer picks between an owned hammer, coins and an ad; each successful way ends in Relive,
 * while closing ends in GiveUp. Both set _hasResult, which tells an ad still in progress that the
 * popup has been decided.
 */
#include "game/screens/play/ReliveView.h"

#include "framework/App.h"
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

namespace game
{

using Utility::UIButton::AddButtonListener;

void ReliveView::OnEnter()
{
    AddButtonListener(Child("btn_close"), this, &ReliveView::GiveUp);
    AddButtonListener(Child("btn_UseHammerCount"), this, &ReliveView::UseOwnedHammer);
    AddButtonListener(Child("btn_hammer_game"), this, &ReliveView::UseOwnedHammer);
    AddButtonListener(Child("btn_UseHammerCoin"), this, &ReliveView::BuyHammer);
    Child<AdButton>("btn_UseHammerAd")->watch = [this] { return WatchAd(this); };
    App::Event->AddEvent(EventDefines::OnRemoteConfigFetched, this, &ReliveView::ShowOffer);
    StatisticsManager::LogReviveShow();
    ShowOffer();
}

void ReliveView::ShowOffer()
{
    const GameProp& hammer = PlayerData::Instance().HammerProp;
    bool canPay = PlayerData::Instance().CoinData.HasEnoughCoin(hammer.CoinPrice());
    // A guide free use counts as one hammer: a Count() of 0 with a free use gives 1, while a
    // Count() of 3 stays 3.
    int count = std::max(hammer.Count(), int(hammer.HasGuideFreeUse()));
    Child("obj_hammer")->Show(count > 0);
    Child("txt_hammerCout")->text = ToText(count);
    Child("btn_UseHammerCount")->Show(count > 0);
    // The conditions of the three buttons exclude each other. Without a hammer, the ad is offered
    // only to a player who can't pay the price.
    Child("btn_UseHammerCoin")->Show(count == 0 && canPay);
    Child("txt_UseHammerCoinValue")->text = LocalizationUtil::GroupDigits(hammer.CoinPrice());
    Child("btn_UseHammerAd")->Show(count == 0 && !canPay);
    Child<AdButton>("btn_UseHammerAd")->isAllowed = RemoteConfigManager::Instance().economy.revive_ad_enabled;
}

void ReliveView::UseOwnedHammer()
{
    StatisticsManager::LogReviveClick("prop");
    Relive();
}

void ReliveView::BuyHammer()
{
    StatisticsManager::LogReviveClick("coin");
    // The hammer is added only after the purchase has succeeded. On failure the popup stays open
    // and the buttons are worked out again.
    if (!CoinLogic::TryBuyPropWithCoin(PropConfig::PropType::Hammer, "ReliveView", true))
        return ShowOffer();
    PlayerData::Instance().HammerProp.ReliveAdd("buy", 1);
    Relive();
}

// Static with a Ref parameter, so that the coroutine keeps its own reference across the wait
// instead of relying on this.
Task ReliveView::WatchAd(Ref<ReliveView> popup)
{
    StatisticsManager::LogReviveClick("ads");
    auto isOpen = [popup] { return popup && !popup->_hasResult; };
    auto grantReward = [popup, isOpen] {
        // Added before the popup is checked, so the player gets the hammer even if the popup was
        // closed during the ad.
        PlayerData::Instance().HammerProp.ReliveAdd("ads", 1);
        if (isOpen())
            popup->ShowOffer(); // the hammer, in case the reward comes after the ad has closed
    };
    const bool isEarned = co_await DEZIroReduvav::Instance().ShowRewardedAd("revive", grantReward);
    if (isEarned && isOpen())
        popup->Relive();
}

void ReliveView::Relive()
{
    _hasResult = true;
    // The lambda has its own copy of the callback and doesn't need the popup's args when it runs.
    App::UI->Close<ReliveView>([callback = args.callback] {
        if (callback)
            callback(true);
    });
}

// Doesn't wait for the popup to close: the result of the game appears meanwhile.
void ReliveView::GiveUp()
{
    StatisticsManager::LogReviveClose();
    _hasResult = true;
    App::UI->Close<ReliveView>();
    if (args.callback)
        args.callback(false);
}

} // namespace game
