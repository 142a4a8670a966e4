/*
 * Sells one prop, for coins or for a rewarded ad. OnEnter first checks that the prop exists, since
 * the display and both purchases go through Prop(), which relies on it. Either purchase adds the
 * prop before it closes the popup with `args.bought`, so the callback finds the prop there. With
 * an ad, the reward and the end of the ad may come in either order; each calls CloseIfRewarded,
 * and the later one closes the popup.
 */
#include "game/screens/coins/GameBuyItemView.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/DEZIroReduvav.h"
#include "game/player/CoinLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/PlayerData.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/coins/AdButton.h"
#include "game/screens/coins/FreeCoinsView.h"

namespace game
{

using LocalizationUtil::Translate;
using Utility::UIButton::AddButtonListener;

// Needs an `args.prop` that GetProp can find, as the result is dereferenced unchecked; OnEnter
// tests this before it connects the buttons.
GameProp& GameBuyItemView::Prop() const
{
    return *PlayerData::Instance().GetProp(args.prop);
}

void GameBuyItemView::OnEnter()
{
    if (!PlayerData::Instance().GetProp(args.prop))
        return App::UI->Close<GameBuyItemView>();
    AddButtonListener(Child("btn_close"), this, [this] {
        StatisticsManager::LogPropImpClick("close", Prop().PropName());
        App::UI->Close<GameBuyItemView>();
    });
    AddButtonListener(Child("btn_UseHammerCoin"), this, &GameBuyItemView::BuyWithCoins);
    Child<AdButton>("btn_Continue_ads")->watch = [this] { return BuyWithAd(this); };
    App::Event->AddEvent(EventDefines::OnRemoteConfigFetched, this, &GameBuyItemView::ShowProp);
    StatisticsManager::LogPropImp(Prop().PropName());
    ShowProp();
}

void GameBuyItemView::ShowProp()
{
    const GameProp& prop = Prop();
    Child("txt_title")->text = Translate("k_item_" + prop.PropName());
    Child("txt_ContinueTip")->text = Translate("k_item_" + prop.PropName() + "_desc");
    Child("img_icon")->sprite = "Assets/QNGame/Bundles/Atlas/UI_props.spriteatlas/prop_" + prop.PropName();
    Child("btn_UseHammerCoin/label")->text = LocalizationUtil::GroupDigits(prop.CoinPrice());
    Child("txt_red_point")->text = ToText(prop.DailyFreeAdLeftCount());
    Child("obj_red_point_bg")->Show(prop.DailyFreeAdLeftCount() > 0);
}

void GameBuyItemView::BuyWithCoins()
{
    GameProp& prop = Prop();
    StatisticsManager::LogPropImpClick("use", prop.PropName());
    if (!CoinLogic::TryBuyPropWithCoin(args.prop, "GameBuyItemView", false))
    {
        LogKit::W(Format("[GameBuyItemView] Not enough coin to buy {0}.", args.prop));
        // This popup isn't closed here, so the player can try again after getting coins. The name
        // and price let the other popup show what they are needed for.
        return void(
            App::UI->OpenAsync<FreeCoinsView>({.subPath = prop.PropName(), .price = prop.CoinPrice()}));
    }
    prop.GameBuyAdd("GameBuyItemView");
    App::UI->Close<GameBuyItemView>(args.bought);
}

// A player who has watched the ad gets the prop, even if the popup was closed meanwhile. Some ad networks
// report the reward only after the ad has closed, when the player may already have started the next one.
Task GameBuyItemView::BuyWithAd(Ref<GameBuyItemView> popup)
{
    // Fetched while the popup exists; grantReward keeps this reference and can add the prop after
    // the popup has gone.
    GameProp& prop = popup->Prop();
    StatisticsManager::LogPropImpClick("ads", prop.PropName());
    auto grantReward = [popup, &prop] {
        prop.TryUseDailyFreeAdChance();
        prop.GameAdsAdd();
        // The prop has been added by now; the rest only matters to a popup that is still there.
        if (!popup)
            return;
        popup->_isRewarded = true;
        popup->CloseIfRewarded();
    };
    // Set before the ad starts, so that a reward reported during the ad doesn't close the popup at
    // once.
    popup->_isAdRunning = true;
    co_await DEZIroReduvav::Instance().ShowRewardedAd("add_" + prop.PropName(), grantReward);
    if (!popup)
        co_return;
    popup->_isAdRunning = false;
    // Closes the popup if the reward came during the ad. If it is still to come, the popup stays
    // open and grantReward closes it later.
    popup->CloseIfRewarded();
}

void GameBuyItemView::CloseIfRewarded()
{
    // A late reward from a first ad that arrives while a second one runs is remembered, and the
    // popup closes when the second has ended.
    if (_isRewarded && !_isAdRunning)
        App::UI->Close<GameBuyItemView>(args.bought);
}

} // namespace game
