/*
 * Checks that the coin bar leaves out coins that are still flying towards it, counts up as they
 * land and ends at the balance whatever interrupts them. The balance is 1000 and already includes
 * the reward, so a flight only lowers what the bar shows for a while. Fly starts a flight whose
 * end raises callbacks, which the tests compare with the number they expect.
 */
#include "game/screens/coins/CoinBarView.h"
#include "GamePlayer.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/screens/coins/FreeCoinsView.h"
#include "game/screens/coins/JourneyRewardCoinFlyView.h"

namespace game
{
namespace
{

class CoinBarViewTest : public testing::Test
{
protected:
    Ref<CoinBarView> AddBar()
    {
        Ref<Node> bar = Scene::Root().AddTemplate("Assets/QNGame/Bundles/Prefab/CoinBarView");
        bar->layer = "TopLayer";
        bar->position = {300, 900};
        return bar->Get<CoinBarView>();
    }
    void SetUp() override
    {
        player.Wait(1);
        PlayerData::Instance().CoinData.SetCoin(1000);
    }
    void Fly(int coins)
    {
        bar->OpenRewardCoinFlyView(coins, {0, -300}, true, [this] { ++callbacks; });
    }

    // Declared before bar, because members are created in this order and AddBar needs the running
    // scene.
    GamePlayer player;
    const Ref<CoinBarView> bar = AddBar();
    int callbacks = 0;
};

TEST_F(CoinBarViewTest, ExcludesFlyingCoins)
{
    // The bar shows the balance less the flying coins, 1000 - 25 = 975, but never less than 0.
    for (auto [flying, shown] : {std::pair{25, "975"}, {10, "990"}, {5000, "0"}, {0, "1,000"}})
    {
        App::Event->DispatchEvent(EventDefines::OnCoinFlyChange, flying);
        EXPECT_EQ(player.Read("CoinBarView/txt_coin"), shown);
    }
}

TEST_F(CoinBarViewTest, AnotherFlightLetsTheAmountRise)
{
    Fly(500);
    player.Wait(1);
    Fly(40);
    EXPECT_EQ(player.Read("txt_text"), "+500");
    player.Wait(2);
    Fly(40);
    EXPECT_EQ(player.Read("txt_text"), "+40");
}

// The counting must survive the refresh when another screen closes meanwhile.
TEST_F(CoinBarViewTest, CountsUpCoinByCoin)
{
    using Texts = std::vector<std::string>;
    // 1 and 3 coins are counted singly; 250 come in four steps of 62.5, rounded down: 812, 875,
    // 937, 1000.
    for (const auto& [coins, expected] : {std::pair{1, Texts{"999", "1,000"}},
                                          {3, {"997", "998", "999", "1,000"}},
                                          {250, {"750", "812", "875", "937", "1,000"}}})
    {
        App::UI->OpenAsync<FreeCoinsView>();
        player.Wait(0.5f);
        Fly(coins);
        Texts shown{player.Read("CoinBarView/txt_coin")};
        for (int frame = 0; frame < 180; ++frame)
        {
            player.Wait(1 / 60.f);
            if (frame == 100)
                App::UI->Close<FreeCoinsView>();
            if (std::string text = player.Read("CoinBarView/txt_coin"); text != shown.back())
                shown.push_back(text);
        }
        EXPECT_EQ(shown, expected);
    }
    EXPECT_EQ(callbacks, 3);
}

TEST_F(CoinBarViewTest, EndsAtTheBalanceEvenIfInterrupted)
{
    struct
    {
        const char* name;
        std::function<void()> disturb;
        // How often Fly's callback is expected: a flight cut off by closing its screen reports
        // nothing, while a second flight reports too.
        int callbacks;
    } ways[] = {
        {"undisturbed", [] {}, 1},
        {"a tap", [] { Scene::Press({0, 0}), Scene::Release({0, 0}); }, 1},
        {"another flight", [this] { Fly(40); }, 2},
        {"nothing to fly", [this] { Fly(0); }, 2},
        {"the flight is closed", [] { App::UI->Close<JourneyRewardCoinFlyView>(); }, 0},
        {"all screens are closed", [] { App::UI->CloseAll(); }, 0},
        {"its bar is gone", [this] { bar->node.Destroy(); }, 1},
    };
    for (const auto& way : ways)
    {
        SCOPED_TRACE(way.name);
        callbacks = 0;
        Fly(500);
        player.Wait(1.6f);
        way.disturb();
        player.Wait(3);
        EXPECT_EQ(callbacks, way.callbacks);
        EXPECT_FALSE(App::UI->GetUI<JourneyRewardCoinFlyView>());
        // bar is const and stays empty once its node is destroyed, so this way has to be the last:
        // Fly needs bar.
        if (!bar)
            AddBar();
        EXPECT_EQ(player.Read("CoinBarView/txt_coin"), "1,000");
    }
}

} // namespace
} // namespace game
