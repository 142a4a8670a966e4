/*
 * Checks the coin balance, and the rewards and prices that change it. The tests call CoinData and
 * CoinLogic directly, without a running game, and use Restart to see what was really saved.
 * Rewards and prices come from RemoteConfigManager, so some tests change its values before they
 * calculate.
 */
#include "GamePlayer.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/flow/ClassicLogic.h"
#include "game/flow/GameLogic.h"
#include "game/player/CoinLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include <limits>

namespace game
{
namespace
{

constexpr int MaxInt = std::numeric_limits<int>::max();

struct CoinTest : testing::Test
{
    GamePlayer player; // before its first frame, so no game starts

    // Looked up at each call, so that no test holds on to a reference from before a Restart.
    static CoinData& Coins() { return PlayerData::Instance().CoinData; }
};

TEST_F(CoinTest, InitialCoinsAreGrantedOnce)
{
    CoinLogic::TryGrantInitialCoin();
    EXPECT_EQ(Coins().Coin(), 400);
    player.Restart();
    EXPECT_FALSE(CoinLogic::TryGrantInitialCoin());
    EXPECT_EQ(Coins().Coin(), 400);
}

TEST_F(CoinTest, BalanceIsClampedAndChangesAreReported)
{
    // No balance can be -1, so another value proves that the listener was called.
    int reported = -1;
    App::Event->AddEvent(EventDefines::OnCoinChange, App::Instance, [&](int coin) { reported = coin; });
    // Adding 200 would overflow int by 100, so the balance stops at the maximum. The event reports
    // the new balance, not the amount added.
    Coins().SetCoin(MaxInt - 100);
    EXPECT_TRUE(Coins().AddCoin(200));
    EXPECT_EQ(reported, MaxInt);
    // The smallest int is among them because its negation does not fit into an int.
    for (int invalid : {0, -5, std::numeric_limits<int>::min()})
    {
        EXPECT_FALSE(Coins().AddCoin(invalid));
        EXPECT_FALSE(Coins().TrySpendCoin(invalid));
    }
    EXPECT_TRUE(Coins().TrySpendCoin(MaxInt));
    EXPECT_EQ(reported, 0);
    EXPECT_FALSE(Coins().TrySpendCoin(1));
    EXPECT_EQ(Coins().Coin(), 0);
}

TEST_F(CoinTest, NegativeSavedBalanceBecomesZero)
{
    App::LocalStorage->SetData("Coin", -5);
    player.Restart();
    EXPECT_GE(Coins().Coin(), 0);
    // The default of -1 makes this fail if the key is missing, so a corrected balance must really
    // be stored.
    EXPECT_GE(App::LocalStorage->GetData("Coin", -1), 0);
}

TEST_F(CoinTest, InvalidSavedBalanceIsLogged)
{
    App::LocalStorage->SetData("Coin", "abc");
    player.Restart();
    // Text that is no number counts as 0 coins and leaves exactly one error.
    EXPECT_EQ(Coins().Coin(), 0);
    EXPECT_EQ(player.Errors().size(), 1u);
}

TEST_F(CoinTest, HarderLevelsPayMore)
{
    using enum ENumGameMode;
    const std::map<ENumGameMode, int> rewards{{Easy, 25}, {Normal, 25}, {Hard, 75}, {SuperHard, 125}};
    for (auto [mode, reward] : rewards)
    {
        EXPECT_EQ(CoinLogic::CalculateLevelReward(mode, false), reward);
        EXPECT_EQ(CoinLogic::CalculateLevelReward(mode, true), reward * 2);
    }
    // The normal reward of 25 becomes 37.5, is rounded to 38 and then doubled to 76. Doubling
    // first would give 75.
    RemoteConfigManager::Instance().economy.hard_multiplier = 1.5f;
    EXPECT_EQ(CoinLogic::CalculateLevelReward(Hard, true), 76) << "37.5 is rounded before it is doubled";
}

TEST_F(CoinTest, AdsPayTheConfiguredReward)
{
    Coins().SetCoin(10);
    EXPECT_TRUE(CoinLogic::TryGrantAdReward());
    EXPECT_EQ(Coins().Coin(), 60);
}

TEST_F(CoinTest, InvalidRemoteConfigGivesNoNegativeReward)
{
    // The huge stage number drives the reward that grows with the stages to its limits as well.
    GameLogic::Instance().InGameData = std::make_shared<InGameData>(
        InGameData{.GameStyle = ENumGameStyle::Classic, .Mode = ENumGameMode::Hard, .Stage = 2'000'000'000});
    RemoteConfigManager& config = RemoteConfigManager::Instance();
    // Products such as MaxInt * 3e38f exceed the range of float, and the signs are mixed, so the
    // results must be bounded before they become an int.
    for (auto [coins, factor] : {std::pair{MaxInt, 3e38f}, {MaxInt, -3e38f}, {-MaxInt, 3e38f}, {0, 0.f}})
    {
        config.economy = {.level_reward = coins, .ad_multiplier = factor, .hard_multiplier = factor};
        config.endlessReward = {.hard = coins, .growth_number = factor};
        EXPECT_GE(CoinLogic::CalculateLevelReward(ENumGameMode::Hard, true), 0);
        EXPECT_GE(ClassicLogic::CalculateEndlessReward(*GameLogic::Instance().InGameData), 0);
    }
}

TEST_F(CoinTest, APropCostsItsPrice)
{
    Coins().SetCoin(210);
    // The hammer costs 200 and leaves 10 coins, too few for the undo. A refused purchase must not
    // touch the balance.
    EXPECT_TRUE(CoinLogic::TryBuyPropWithCoin(PropConfig::PropType::Hammer, "GameSceneView", false));
    EXPECT_EQ(Coins().Coin(), 10);
    EXPECT_FALSE(CoinLogic::TryBuyPropWithCoin(PropConfig::PropType::Undo, "GameSceneView", false));
    EXPECT_FALSE(CoinLogic::TryBuyPropWithCoin(PropConfig::PropType::Coin, "GameSceneView", false));
    EXPECT_EQ(Coins().Coin(), 10);
    RemoteConfigManager::Instance().economy.undo_price = 0;
    EXPECT_TRUE(CoinLogic::TryBuyPropWithCoin(PropConfig::PropType::Undo, "GameSceneView", false));
    EXPECT_EQ(Coins().Coin(), 9) << "the lowest price is 1";
}

} // namespace
} // namespace game
