/*
 * Starts the game once without a phone and once with an SDK root that throws during
 * initialization, and checks that a board or the menu still appears.
 */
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
    // Declared before the player, so the flag is restored after the player's destructor has run,
    // even if an exception ends the test.
    Finally back([] { GamePlayer::hasPhone = true; });
    BoardPlayer player;
    player.ClearStage();
    EXPECT_TRUE(sdk::KivoSdk::ObservableInitialized().Get());
    player.Restart();
    player.WaitForBoard();
    EXPECT_GT(player.TheBoard().CheckLeftCount(), 0);
}

struct BrokenRoot : sdk::KivoRoot
{
    Task Initialize() override { throw std::runtime_error("no SDK"); }
};

TEST(WithoutSdkTest, GameStarts)
{
    GamePlayer player;
    sdk::KivoSdk::SetAppEnv({.Root = std::make_shared<BrokenRoot>()}); // the game's own comes too late
    player.Wait(1);
    EXPECT_FALSE(sdk::KivoSdk::ObservableInitialized().Get());
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_TRUE(player.Sees("btn_new_game"));
}

} // namespace
} // namespace game
