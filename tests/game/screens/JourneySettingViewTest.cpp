/*
 * Opens the settings during a running game and checks what becomes of that game when the player
 * stays, leaves, is killed or replays the level. The fixture makes one move and lets it settle
 * before it opens the dialog, so the tests can tell a continued game from a new one by its score
 * and board. Classic is running at first; the last test switches to Journey.
 */
#include "BoardPlayer.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"

namespace game
{
namespace
{

class JourneySettingViewTest : public testing::Test
{
protected:
    JourneySettingViewTest()
    {
        player.WaitForBoard();
        GameManager::Instance->ExitPropClickGuideStage();
        player.Play(player.GoodMove());
        player.FinishMove();
        player.Wait(1);
        player.Tap("btn_setting");
        player.Wait(0.5f);
    }

    BoardPlayer player;
    GameLogic& logic = GameLogic::Instance();
};

TEST_F(JourneySettingViewTest, PlayTimeContinues)
{
    int seconds = logic.InGameData->DurationSeconds;
    player.Wait(10);
    EXPECT_NEAR(logic.InGameData->DurationSeconds, seconds + 10, 1);
    player.Tap("btn_top");
    player.Wait(1);
    EXPECT_FALSE(player.Sees("JourneySettingView"));
}

TEST_F(JourneySettingViewTest, GameContinuesAfterLeavingOrAKill)
{
    std::string board = ToJson(player.TheBoard().Save());
    int score = logic.InGameData->Score;
    // The first round leaves by the button, which ends the running game, and continues it. That
    // closes the settings, so the second round opens them again before the restart.
    for (bool isKilled : {false, true})
    {
        if (isKilled)
        {
            player.Tap("btn_setting");
            player.Wait(0.5f);
            player.Restart();
        }
        else
        {
            player.Tap("btn_out");
            player.Wait(1);
            EXPECT_FALSE(logic.InGameData);
            player.Tap("btn_continue");
        }
        player.WaitForBoard();
        EXPECT_EQ(GameLogic::Instance().InGameData->Score, score);
        EXPECT_TRUE(ToJson(player.TheBoard().Save()) == board);
    }
}

TEST_F(JourneySettingViewTest, ContinuedStageRestartsItsOwnTime)
{
    player.Tap("btn_top");
    player.Wait(30);
    GameManager::Instance->ExitPropClickGuideStage();
    player.Tap("btn_setting");
    player.Wait(0.5f);
    player.Tap("btn_out");
    player.Wait(1);
    player.Tap("btn_continue");
    player.WaitForBoard();
    // Two clocks are compared: the one of this session begins again after Continue, while the
    // total keeps the 30 s played before.
    EXPECT_LT(logic.InGameData->OnceDurationSeconds, 3);
    EXPECT_GT(logic.InGameData->DurationSeconds, 20);
}

// Only Journey has a replay button, as a Classic stage would get another board.
TEST_F(JourneySettingViewTest, OnlyJourneyLevelsCanBeRestarted)
{
    EXPECT_FALSE(player.Sees("btn_replay"));
    player.Tap("btn_out");
    player.Wait(1);

    logic.CreateGame(ENumGameStyle::Journey, ENumGameMode::Easy, EStartPath::Play);
    player.WaitForBoard();
    GameManager::Instance->ExitPropClickGuideStage();
    // Counted before the move removes tiles, so the replayed level must have the full number
    // again.
    size_t pieces = player.TheBoard().Pieces().size();
    player.Play(player.GoodMove());
    player.Wait(1);
    player.Tap("btn_setting");
    player.Wait(0.5f);
    player.Tap("btn_replay");
    player.Wait(0.5f);
    player.WaitForBoard();
    EXPECT_EQ(player.TheBoard().Pieces().size(), pieces);
    EXPECT_EQ(logic.InGameData->Score, 0);
}

} // namespace
} // namespace game
