/*
 * Buys, earns and revives through the popups of a running game, and checks that each deal is paid
 * and reported once. Every test starts with 500 coins and no hammers, and may then change the
 * coins or install the fake ads before or after it opens a popup. Callbacks of the popups write
 * into the fixture's counter and result list, while coins and hammers are read from the player's
 * data. An ad runs until the test closes it, which leaves room to close popups, switch the player
 * or delay the reward in between.
 */
#include "FakeAdsSdk.h"
#include "ScreenPlayer.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/board/GameManager.h"
#include "game/flow/ClassicLogic.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include "game/screens/coins/FreeCoinsView.h"
#include "game/screens/coins/GameBuyItemView.h"
#include "game/screens/journey/LoseMoneyView.h"
#include "game/screens/journey/WinMoneyView.h"
#include "game/screens/play/CareerView.h"
#include "game/screens/play/ReliveView.h"

namespace game
{
namespace
{

// Tests of the popups that sell something, over a running game.
class OffersTest : public testing::Test
{
protected:
    void SetUp() override
    {
        player.Begin(ENumGameStyle::Classic);
        coins.SetCoin(500);
        // Uses up all hammers, so later counts show only what the test has gained.
        hammer.Use(hammer.Count(), "");
    }
    // Ads are missing until a test calls this, so popups can be checked without them first. The
    // short wait lets an open popup notice the change.
    void HaveAds()
    {
        ads = FakeAdsSdk::Install();
        player.Wait(0.1f);
    }
    void OpenShop()
    {
        App::UI->OpenAsync<GameBuyItemView>(
            {.prop = PropConfig::PropType::Hammer, .bought = [this] { ++bought; }});
        player.Wait(0.5f);
    }
    void OpenRelive()
    {
        // Collects every result instead of the last one, so that a second report is noticed.
        App::UI->OpenAsync<ReliveView>({.callback = [this](bool relive) { results.push_back(relive); }});
        player.Wait(0.5f);
    }
    // Taps twice in quick succession.
    void TapTwice(const std::string& name)
    {
        // Measured once, so the second tap hits the same place even if the popup has changed or
        // closed by then.
        Vec2 at = player.BoundsOf(name).Center();
        for (int i = 0; i < 2; ++i)
        {
            Scene::Press(at);
            Scene::Release(at);
            player.Wait(0.05f);
        }
        player.Wait(1);
    }

    ScreenPlayer player;
    CoinData& coins = PlayerData::Instance().CoinData;
    GameProp& hammer = PlayerData::Instance().HammerProp;
    std::shared_ptr<FakeAdsSdk> ads;
    std::vector<bool> results;
    int bought = 0;
};

TEST_F(OffersTest, PropIsPaidOnceAndUsedAtOnce)
{
    OpenShop();
    TapTwice("btn_UseHammerCoin");
    // One hammer costs 200: 500 - 200 = 300, although the button was tapped twice.
    EXPECT_EQ(coins.Coin(), 300);
    EXPECT_EQ(hammer.Count(), 1);
    EXPECT_EQ(bought, 1);
    EXPECT_FALSE(App::UI->GetUI<GameBuyItemView>());
}

TEST_F(OffersTest, FreeCoinsAreOfferedIfThereAreTooFew)
{
    // One coin less than the price of 200.
    coins.SetCoin(199);
    OpenShop();
    player.Tap("btn_UseHammerCoin");
    player.Wait(0.5f);
    EXPECT_EQ(player.Read("txt_Tip"), "Finish games and clear\nlevels to earn coins");
    EXPECT_EQ(player.Read("FreeCoinsView/card/title/txt_title"), "Earn coins");
    EXPECT_EQ(player.Read("txt_CoinValue"), "199/200");
    EXPECT_FALSE(player.Sees("FreeCoinsView/card/btn_UseHammerCount"));
    HaveAds();
    EXPECT_TRUE(player.Sees("FreeCoinsView/card/btn_UseHammerCount"));
    player.Tap("FreeCoinsView/card/btn_close");
    player.Wait(0.5f);
    EXPECT_FALSE(App::UI->GetUI<FreeCoinsView>());

    App::UI->OpenAsync<FreeCoinsView>();
    player.Wait(0.5f);
    EXPECT_EQ(player.Read("FreeCoinsView/card/title/txt_title"), "Free coins");
    EXPECT_EQ(player.Read("txt_Tip"), "Watch an ad for 50 coins");
    TapTwice("FreeCoinsView/card/btn_UseHammerCount");
    // A single entry, as the second tap must not start another ad.
    EXPECT_EQ(ads->scenes, std::vector<std::string>{"game_add_coin"});
    ads->CloseAd(true);
    player.Wait(4);
    // 199 + 50 = 249, which is enough for the price of 200, so the next tap buys the hammer.
    EXPECT_EQ(coins.Coin(), 249);
    EXPECT_EQ(player.Read("GameBuyItemView/obj_top/obj_coin/txt_coin"), "249");
    player.Tap("btn_UseHammerCoin");
    player.Wait(0.5f);
    EXPECT_EQ(bought, 1);
}

TEST_F(OffersTest, AdIsPaidEvenIfItsPopupWasClosed)
{
    HaveAds();
    RemoteConfigManager::Instance().propAdd.hammer_count = 3;
    OpenShop();
    player.Tap("btn_Continue_ads");
    // The popup closes while its ad runs. The reward of 3 hammers must still arrive, but there is
    // no purchase to report to the closed popup's owner.
    App::UI->Close<GameBuyItemView>();
    player.Wait(1);
    ads->CloseAd(true);
    player.Wait(1);
    EXPECT_EQ(hammer.Count(), 3);
    EXPECT_EQ(hammer.DailyFreeAdLeftCount(), 0);
    EXPECT_EQ(bought, 0);
}

TEST_F(OffersTest, PropIsUsedAtOnceIfItsAdIsPaidLate)
{
    HaveAds();
    // In both rounds the ad is closed unpaid and its reward comes afterwards. In the second round
    // the player has already asked for another ad, so the purchase is reported only when that
    // request has ended.
    for (const bool isNextAdLoading : {false, true})
    {
        SCOPED_TRACE(isNextAdLoading);
        bought = 0;
        OpenShop();
        player.Tap("btn_Continue_ads");
        player.Wait(1);
        // Set before the ad closes, so that no next ad is ready when the button is tapped again.
        ads->loadResult = sdk::AdCause::LoadFailed;
        ads->CloseAd(false);
        player.Wait(2);
        if (isNextAdLoading)
            player.Tap("btn_Continue_ads");
        player.Wait(0.5f);
        EXPECT_EQ(bought, 0);
        ads->Reward();
        player.Wait(0.5f);
        EXPECT_EQ(bought, isNextAdLoading ? 0 : 1);
        // Lets the requested ad load after all. It is closed unpaid below, so the one purchase
        // comes from the late reward.
        ads->loadResult = sdk::AdCause::Success;
        player.Wait(8);
        if (isNextAdLoading)
            ads->CloseAd(false);
        player.Wait(2);
        EXPECT_EQ(bought, 1);
    }
    // One ad in the first round and two in the second, but one hammer for each round.
    EXPECT_EQ(ads->scenes.size(), 3u);
    EXPECT_EQ(hammer.Count(), 2);
}

TEST_F(OffersTest, ReviveOffersOneWayAndReportsOneResult)
{
    // The stock decides which button is offered. An own hammer comes first and is not used up here
    // (2 stay 2); without one, 500 coins buy it (500 - 200 = 300, 1 hammer); 199 coins are too
    // few, which leaves the ad.
    struct
    {
        const char* name;
        int hammers, coins;
        const char* button;
        int hammersLeft, coinsLeft;
    } ways[] = {{"own", 2, 500, "btn_UseHammerCount", 2, 500},
                {"bought", 0, 500, "btn_UseHammerCoin", 1, 300},
                {"for an advertisement", 0, 199, "btn_UseHammerAd", 1, 199}};
    HaveAds();
    for (const auto& way : ways)
    {
        SCOPED_TRACE(way.name);
        hammer.Use(hammer.Count(), "");
        hammer.ReliveAdd("", way.hammers);
        coins.SetCoin(way.coins);
        results.clear();
        OpenRelive();
        for (const auto& other : ways)
            EXPECT_EQ(player.Sees(other.button), other.button == way.button) << other.button;
        TapTwice(way.button);
        if (way.button == std::string("btn_UseHammerAd"))
            ads->CloseAd(true);
        player.Wait(1);
        // Exactly one result, in spite of the two taps.
        EXPECT_EQ(results, std::vector{true});
        EXPECT_EQ(hammer.Count(), way.hammersLeft);
        EXPECT_EQ(coins.Coin(), way.coinsLeft);
    }
    EXPECT_EQ(ads->scenes, std::vector<std::string>{"revive"});

    hammer.Use(hammer.Count(), "");
    coins.SetCoin(500);
    results.clear();
    OpenRelive();
    // The popup has already offered the purchase, so the coins must be checked again at the tap.
    coins.SetCoin(100); // too few by now, as after a price increase
    player.Tap("btn_UseHammerCoin");
    player.Wait(1);
    EXPECT_TRUE(results.empty());
}

TEST_F(OffersTest, NewPricesAppearInOpenPopups)
{
    HaveAds();
    // Waits for the popup opened just before, replaces all prices and sends the event, then reads
    // the text that must have changed in place. Fields not named in a call return to their
    // defaults.
    auto textAfter = [this](const RemoteEconomyConfig& fetched, const std::string& name) {
        player.Wait(1);
        RemoteConfigManager::Instance().economy = fetched;
        App::Event->DispatchEvent(EventDefines::OnRemoteConfigFetched);
        player.Wait(1);
        return player.Read(name);
    };
    OpenRelive();
    EXPECT_EQ(textAfter({.hammer_price = 450}, "txt_UseHammerCoinValue"), "450");
    App::UI->OpenAsync<WinMoneyView>({.game = GameLogic::Instance().InGameData});
    EXPECT_EQ(textAfter({.level_reward = 40}, "WinMoneyView/card/txt_CoinValue"), "40");
    App::UI->OpenAsync<LoseMoneyView>({.game = GameLogic::Instance().InGameData});
    EXPECT_EQ(textAfter({.level_reward = 30}, "obj_orderController/txt_CoinValue"), "30");
    App::UI->OpenAsync<FreeCoinsView>();
    EXPECT_EQ(textAfter({.ad_reward = 70}, "txt_Tip"), "Watch an ad for 70 coins");
}

TEST_F(OffersTest, LostGameContinuesWithAHammerOrEnds)
{
    player.UnlockProps();
    GameLogic& game = GameLogic::Instance();
    game.ProcessCareerOver();
    player.Wait(4);
    player.Tap("btn_UseHammerCoin");
    player.Wait(1);
    EXPECT_TRUE(game.IsGameActive);
    // The revived player goes straight on to choosing where to use the hammer.
    EXPECT_TRUE(GameManager::Instance->IsHammerSelectMode());

    game.ProcessCareerOver();
    player.Wait(4);
    coins.SetCoin(100);
    // Two taps on the close button must not pay the reward for the lost game twice.
    TapTwice("btn_close");
    EXPECT_EQ(coins.Coin(), 100 + ClassicLogic::CalculateEndlessReward(*GameLogic::Instance().InGameData))
        << "is paid once";
    EXPECT_FALSE(game.IsGameActive);
    EXPECT_TRUE(App::UI->GetUI<CareerResultView>() || App::UI->GetUI<CareerArchievementView>());
}

TEST_F(OffersTest, LateAdDoesNotReviveAGameThatWasGivenUp)
{
    HaveAds();
    coins.SetCoin(0);
    OpenRelive();
    player.Tap("btn_UseHammerAd");
    // Gives up by hand while the ad runs. When the ad is paid later, no second result may follow
    // the first.
    App::UI->GetUI<ReliveView>()->args.callback(false);
    App::UI->Close<ReliveView>();
    player.Wait(1);
    ads->CloseAd(true);
    player.Wait(1);
    EXPECT_EQ(results, std::vector{false});
    EXPECT_EQ(hammer.Count(), 1) << "the player keeps it for the next game";
}

TEST_F(OffersTest, AdRewardsOnlyThePlayerWhoWatchedIt)
{
    HaveAds();
    App::UI->OpenAsync<FreeCoinsView>();
    player.Wait(0.5f);
    player.Tap("FreeCoinsView/card/btn_UseHammerCount");
    App::LocalStorage->SetPlayerID("ann");
    player.Wait(0.5f);
    // Read after the switch, because the coins now belong to the new player and must not grow by
    // the other one's ad.
    const int coinsOfAnn = coins.Coin();
    ads->CloseAd(true);
    player.Wait(1);
    EXPECT_EQ(coins.Coin(), coinsOfAnn);
}

TEST_F(OffersTest, AdButtonIsDisabledWithoutAds)
{
    coins.SetCoin(0);
    OpenRelive();
    // The button stays visible with a note but takes no taps, and becomes usable in the open popup
    // once ads arrive.
    EXPECT_FALSE(Scene::Root().Child("btn_UseHammerAd")->clickable);
    EXPECT_TRUE(player.Sees("btn_UseHammerAd/note"));
    HaveAds();
    player.Wait(0.1f);
    EXPECT_TRUE(Scene::Root().Child("btn_UseHammerAd")->clickable);
    RemoteConfigManager::Instance().economy.revive_ad_enabled = false;
    // No event announces the changed setting, so the popup is opened anew to apply it.
    App::UI->OpenAsync<ReliveView>();
    player.Wait(0.1f);
    EXPECT_FALSE(Scene::Root().Child("btn_UseHammerAd")->clickable);
}

} // namespace
} // namespace game
