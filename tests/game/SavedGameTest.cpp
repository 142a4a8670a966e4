#include "BoardPlayer.h"

#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"
#include <regex>
#include <set>

namespace game
{
namespace
{

class SavedGameTest : public testing::TestWithParam<const char*>
{
};

std::set<std::string> MembersOf(const std::string& json)
{
    std::set<std::string> members;
    const std::regex name("\"(\\w+)\": ");
    for (std::sregex_iterator found(json.begin(), json.end(), name), end; found != end; ++found)
        members.insert((*found)[1]);
    return members;
}

// Removes a pair, undoes it and uses the hammer.
void PlayABit(BoardPlayer& player)
{
    player.FollowGuide();
    player.Play(player.AnyMove());
    if (player.FinishMove())
        GameLogic::Instance().UseUndo();
    if (player.FinishMove())
        GameLogic::Instance().UseHammer(player.AnyMove().tile);
    player.FinishMove();
}

// Sets each member of a saved game to this number, on a board with every kind of tile. The game must
// continue or start anew, and must be playable.
TEST_P(SavedGameTest, InvalidNumbersLeaveAPlayableGame)
{
    BoardPlayer player;
    player.WaitForBoard();
    player.UnlockProps();
    GameLogic::Instance().EndGame(EEndPath::OnlyExit);
    JourneyLogic::SaveCurrentStage(35);
    GameLogic::Instance().CreateJourneyGame();
    player.WaitForBoard();
    PlayABit(player);
    player.Play(player.AnyMove());
    player.FinishMove();

    for (const char* key : {"Journey_Grid_Data", "Journey_In_Game_Data"})
    {
        const std::string good = App::LocalStorage->GetData(key, "");
        for (const std::string& member : MembersOf(good))
        {
            SCOPED_TRACE(std::string(key) + ": " + member);
            const std::regex number("(\"" + member + "\": (\\[\\s*)?)-?\\d+");
            GameLogic::Instance().EndGame(EEndPath::Fail);
            App::LocalStorage->SetData(key,
                                       std::regex_replace(good, number, std::string("$01") + GetParam()));
            player.GamePlayer::Restart();
            player.Wait(0.5f);
            GameLogic::Instance().CreateJourneyGame();
            player.WaitForBoard();
            PlayABit(player);
            player.Errors(); // the damage may have been logged
        }
    }
}

INSTANTIATE_TEST_SUITE_P(All, SavedGameTest, testing::Values("-1", "2147483647"));

} // namespace
} // namespace game
