#include "GamePlayer.h"
#include "framework/App.h"
#include "game/flow/EventDefines.h"
#include "game/flow/PlayerData.h"

namespace game
{
namespace
{

TEST(CoinBarViewTest, CountsCoinsAsTheyLand)
{
    GamePlayer player;
    Scene::Root().AddTemplate("Assets/QNGame/Bundles/Prefab/CoinBarView");
    PlayerData::Instance().CoinData.SetCoin(100);
    EXPECT_EQ(player.Read("txt_coin"), "100");
    for (auto [flying, shown] : {std::pair{25, "75"}, {10, "90"}, {500, "0"}, {0, "100"}})
    {
        App::Event->DispatchEvent(EventDefines::OnCoinFlyChange, flying);
        EXPECT_EQ(player.Read("txt_coin"), shown);
    }
}

} // namespace
} // namespace game
