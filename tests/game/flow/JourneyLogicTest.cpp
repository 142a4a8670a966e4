#include "game/flow/JourneyLogic.h"

#include "BoardPlayer.h"
#include "game/flow/GameLogic.h"

namespace game
{
namespace
{

// Also when the program is killed in the same moment.
TEST(JourneyLogicTest, OnlyAWinLeadsToTheNextLevel)
{
    struct Case
    {
        const char* end;
        void (*reach)(GameLogic& logic);
        int level; // that is played next
    };
    for (const Case& now : {Case{"left", [](GameLogic& logic) { logic.EndGame(EEndPath::Exit); }, 3},
                            Case{"begun anew", [](GameLogic& logic) { logic.RetryStage(true); }, 3},
                            Case{"lost", [](GameLogic& logic) { logic.ProcessCareerOver(); }, 3},
                            Case{"won", [](GameLogic& logic) { logic.ProcessStageClear(); }, 4}})
    {
        SCOPED_TRACE(now.end);
        BoardPlayer player;
        player.WaitForBoard();
        GameLogic::Instance().EndGame(EEndPath::OnlyExit);
        JourneyLogic::SaveCurrentStage(3);
        GameLogic::Instance().CreateJourneyGame();
        player.WaitForBoard();
        player.Play(player.GoodMove());
        player.Finish();

        now.reach(GameLogic::Instance());
        player.GamePlayer::Restart();
        player.Wait(0.5f);
        GameLogic::Instance().CreateJourneyGame();
        player.WaitForBoard();
        EXPECT_EQ(GameLogic::Instance().InGameData->Stage, now.level);
    }
}

} // namespace
} // namespace game
