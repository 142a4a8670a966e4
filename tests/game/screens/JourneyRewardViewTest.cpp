/*
 * Opens the reward screen of a Journey level next to a coin bar and follows a claim from the
 * button to the arrival of the last item. The tests keep two things apart: PlayerData, which
 * changes with the tap, and the display, which follows when the flying items arrive. The fixture
 * records arrivals and callbacks, so that a missing or repeated one shows up.
 */
#include "game/screens/journey/JourneyRewardView.h"
#include "ScreenPlayer.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/screens/coins/CoinBarView.h"
#include "game/screens/coins/JourneyRewardCoinFlyView.h"
#include "game/screens/journey/GiftBoxAniView.h"
#include <cmath>

namespace game
{
namespace
{

class JourneyRewardViewTest : public testing::Test
{
protected:
    JourneyRewardViewTest()
    {
        player.Wait(1);
        data.CoinData.SetCoin(1000);
        bar->layer = "TopLayer";
        bar->position = {300, 1000};
        // Counts are added up per type, so an item that arrives twice is noticed as well.
        App::Event->AddEvent(EventDefines::OnJourneyRewardArrive, bar,
                             [this](PropConfig::PropType type, int count) { arrived[type] += count; });
    }
    void Open(JourneyLevelRewardData reward)
    {
        // The level is worked out at each call, one above what HasGetRewardLevel returns then, so
        // tests can open several rewards in a row.
        reward.lv = JourneyModel::HasGetRewardLevel() + 1;
        App::UI->OpenAsync<JourneyRewardView>({.reward = reward,
                                               .giftFrom = {120, 1000},
                                               .propTarget = {0, -784},
                                               .coins = bar->Get<CoinBarView>(),
                                               .callback = [this] { ++callbacks; }});
        player.Wait(0.1f);
    }
    Ref<Node> Button() const { return Scene::Root().Child("btn_claim"); }
    bool IsOpen() const { return bool(App::UI->GetUI<JourneyRewardView>()); }

    // Must stay the first member: members are initialized in this order, and the bar below is
    // already added to the scene.
    ScreenPlayer player;
    PlayerData& data = PlayerData::Instance();
    const Ref<Node> bar = Scene::Root().AddTemplate("Assets/QNGame/Bundles/Prefab/CoinBarView");
    std::map<PropConfig::PropType, int> arrived;
    int callbacks = 0;
};

TEST_F(JourneyRewardViewTest, RewardIsGrantedAtOnceAndShownOnArrival)
{
    using enum PropConfig::PropType;
    const int hints = data.HintProp.Count(), undos = data.UndoProp.Count();
    Open({.hi = 2, .ud = 1, .coins = 100});
    EXPECT_FALSE(player.Sees("btn_claim")) << "too early";
    player.Wait(2.5f);
    EXPECT_EQ(data.HintProp.Count(), hints);

    // The second tap must not grant the reward again: hints grow by 2, not by 4.
    for (int taps = 0; taps < 2; ++taps)
        player.Tap("btn_claim");
    EXPECT_EQ(data.HintProp.Count(), hints + 2);
    EXPECT_EQ(data.UndoProp.Count(), undos + 1);
    EXPECT_EQ(data.CoinData.Coin(), 1100);
    EXPECT_EQ(player.Read("CoinBarView/txt_coin"), "1,000");
    EXPECT_TRUE(arrived.empty());

    // The undo starts 0.16 s after the hint, so this moment lies between the two arrivals, and
    // 0.15 s later both are there.
    player.Wait(1.05f); // start delays: hint 0.36 s, undo 0.52 s
    EXPECT_EQ(arrived, (std::map<PropConfig::PropType, int>{{Hint, 2}}));
    player.Wait(0.15f);
    EXPECT_EQ(arrived, (std::map<PropConfig::PropType, int>{{Hint, 2}, {Undo, 1}}));
    EXPECT_TRUE(IsOpen()) << "coins are still flying";
    player.Wait(2);
    EXPECT_EQ(player.Read("CoinBarView/txt_coin"), "1,100");
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(callbacks, 1);
}

TEST_F(JourneyRewardViewTest, ClosingEarlyKeepsTheReward)
{
    // These delays close the views right at the tap and at several moments of the flight. The bar
    // isn't one of the closed views and must still catch up with the data.
    for (float seconds : {0.f, 0.1f, 0.5f, 1.5f})
    {
        SCOPED_TRACE(seconds);
        data.CoinData.SetCoin(1000);
        Open({.ha = 1, .coins = 100});
        player.Wait(2.5f);
        player.Tap("btn_claim");
        player.Wait(seconds);
        App::UI->CloseAll();
        player.Wait(1);
        EXPECT_EQ(data.CoinData.Coin(), 1100);
        EXPECT_EQ(player.Read("CoinBarView/txt_coin"), "1,100");
    }
}

TEST_F(JourneyRewardViewTest, StuckAnimationsDoNotBlockTheClaim)
{
    Open({.coins = 100});
    // Keeps the gift box from finishing its animation. The button has to appear anyway within 5.2
    // s, and closing the coin flight halfway must not keep the screen open.
    Scene::Root().Child<GiftBoxAniView>("cg_giftbox")->StopTasks();
    player.Wait(5.2f);
    player.Tap("btn_claim");
    player.Wait(0.5f);
    App::UI->Close<JourneyRewardCoinFlyView>();
    player.Wait(5);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(callbacks, 1);
}

TEST_F(JourneyRewardViewTest, SpacingDependsOnTheNumberOfItems)
{
    // Items are centred on 0 and move closer as their number grows: 292 apart for two, 256 for
    // three and 244 for four.
    const std::pair<JourneyLevelRewardData, std::vector<float>> rows[] = {
        {{.ha = 1}, {0}},
        {{.hi = 1, .ha = 1}, {-146, 146}},
        {{.hi = 1, .ha = 1, .ud = 1}, {-256, 0, 256}},
        {{.hi = 1, .ha = 1, .ud = 1, .coins = 9}, {-366, -122, 122, 366}}};
    for (const auto& [reward, expected] : rows)
    {
        Open(reward);
        player.Wait(2.5f);
        std::vector<float> places;
        for (const Ref<Node>& child : App::UI->GetUI<JourneyRewardView>()->node.Children())
            if (child->Get<UIPositionJsonPlayer>() && child->Shown())
                places.push_back(std::trunc(child->position.x));
        EXPECT_EQ(places, expected);
        App::UI->CloseAll();
    }
}

} // namespace
} // namespace game
