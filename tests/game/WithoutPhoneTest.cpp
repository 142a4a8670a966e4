#include "BoardPlayer.h"
#include "engine/tasks/Finally.h"
#include "sdk/core/start/KivoSdk.h"

namespace game
{
namespace
{

TEST(WithoutPhoneTest, GameStartsAndCanBePlayed)
{
    GamePlayer::hasPhone = false;
    Finally back([] { GamePlayer::hasPhone = true; });
    BoardPlayer player;
    player.ClearStage();
    EXPECT_TRUE(sdk::KivoSdk::ObservableInitialized().Get());
    player.Restart();
    player.WaitForBoard();
    EXPECT_GT(player.TheBoard().CheckLeftCount(), 0);
}

} // namespace
} // namespace game
