/*
 * Plays whole games through touches and props, and restarts the program on the way to see what
 * survives in local storage. GoodMove finds a move on the current board, Play carries it out, and
 * ExpectConsistentBoard compares the screen with the data. Several tests build a rare situation by
 * editing the saved data or the live board, which is why they wait for a board before they change
 * anything. Restart makes the game read its storage again, so edits have to be saved before it.
 */
#include "BoardPlayer.h"

#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "engine/values/Random.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/board/ConfigManager.h"
#include "game/board/TileGenerator.h"
#include "game/board/TileManager.h"
#include "game/flow/ClassicLogic.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include "game/rules/BoardText.h"

namespace game
{
namespace
{

GameLogic& Logic()
{
    return GameLogic::Instance();
}

// Serializes what would be saved, so two boards are equal here exactly if their saved forms are.
std::string Text(const Board& board)
{
    return ToJson(board.Save());
}

void ExpectTheSameAfterAKill(BoardPlayer& player)
{
    // Board and game are copied before the restart, which replaces both. The undo history is
    // compared as text, since it is part of what must survive.
    std::string pieces = Text(player.TheBoard());
    InGameData game = *Logic().InGameData;
    player.Restart();
    player.WaitForBoard();
    // Comparing inside EXPECT_TRUE keeps two long JSON texts out of the failure message.
    EXPECT_TRUE(Text(player.TheBoard()) == pieces);
    EXPECT_EQ(Logic().InGameData->Stage, game.Stage);
    EXPECT_EQ(Logic().InGameData->Score, game.Score);
    EXPECT_TRUE(ToJson(Logic().InGameData->UndoHistory) == ToJson(game.UndoHistory));
    player.ExpectConsistentBoard();
}

// Uses new props on the way, and restarts the program in the middle of a stage.
TEST(ClassicTest, TenStagesCanBeCleared)
{
    BoardPlayer player;
    for (int stage = 1; stage <= 10; ++stage)
    {
        if (stage == 5)
        {
            // Four moves put score and undo history into a state that a fresh stage doesn't have.
            for (int i = 0; i < 4; ++i)
                player.Play(player.GoodMove());
            ExpectTheSameAfterAKill(player);
        }
        player.ClearStage();
    }
    EXPECT_GT(Logic().InGameData->Score, 10 * 20);
    // Each of these props must have been unlocked within ten stages, and its free use from the
    // guide must be spent.
    for (GameProp* prop : {&PlayerData::Instance().HintProp, &PlayerData::Instance().HammerProp,
                           &PlayerData::Instance().ShuffleProp})
        EXPECT_TRUE(prop->CheckUnlockCondition() && !prop->HasGuideFreeUse()) << prop->PropName();
}

// Even if the saved board is invalid, the player keeps the stage and the score.
TEST(ClassicTest, InvalidSavedBoardIsReplaced)
{
    BoardPlayer player;
    player.WaitForBoard();
    player.Play(player.GoodMove());
    int score = Logic().InGameData->Score;
    std::string good = App::LocalStorage->GetData("Grid_Data", "");
    std::string tooWide = good;
    // The searched text has 9 characters, and the tenth one replaced is the first digit of the
    // column, which becomes 9. If the JSON were written without the space, find would fail and
    // replace would throw.
    tooWide.replace(tooWide.find("\"gridX\": "), 10, "\"gridX\": 9");

    // Covers text cut short, the wrong JSON type, a tile outside the grid and a valid but empty
    // board.
    for (const std::string& broken : {std::string("{"), std::string("[]"), good.substr(0, good.size() / 2),
                                      tooWide, std::string("{\"tiles\": []}")})
    {
        App::LocalStorage->SetData("Grid_Data", broken);
        App::LocalStorage->Save();
        player.Restart();
        player.WaitForBoard();
        EXPECT_GT(player.TheBoard().GetTileCount(), 10) << broken;
        // The score is stored apart from the board, so it must survive although the pieces are
        // dealt anew.
        EXPECT_EQ(Logic().InGameData->Score, score);
        EXPECT_FALSE(player.Errors().empty()) << "the invalid board is logged";
    }
}

// Restarts the program with only these pieces on the saved board.
void RestartWith(BoardPlayer& player, const std::vector<int>& ids)
{
    GridSaveData board = player.TheBoard().Save();
    // The remaining pieces keep their ids and cells, so a move found before the restart still
    // names the right tiles. Stage and score are left alone.
    std::erase_if(board.tiles, [&](const Piece& piece) { return !std::ranges::count(ids, piece.id); });
    App::LocalStorage->SetData(ClassicLogic::Instance().Keys()->board, ToJson(board));
    App::LocalStorage->Save();
    player.Restart();
}

// Without this the player would be stuck.
TEST(ClassicTest, ABoardWithoutAMoveEndsTheGame)
{
    BoardPlayer player;
    player.WaitForBoard();
    // A single piece can have no partner, so the restored game is lost from the start.
    RestartWith(player, {player.TheBoard().Pieces()[0]->id});
    player.Wait(8);
    EXPECT_TRUE(player.Sees("CareerResultView"));
}

// If the program is killed while it offers to continue a lost game, the last move is undone.
TEST(ClassicTest, KillDuringTheReviveOfferUndoesTheLastMove)
{
    BoardPlayer player;
    player.WaitForBoard();
    Move pair = player.GoodMove();
    auto isOther = [&](const Piece* piece) {
        // Another face is needed: after the pair is gone, this third tile is left alone and the
        // game is lost. Special tiles are excluded because they might follow other rules.
        return piece->type == TileType::Normal && piece->face != player.TheBoard().Find(pair.tile)->face;
    };
    std::vector<const Piece*> pieces = player.TheBoard().Pieces();
    RestartWith(player, {pair.tile, pair.partner, (*std::ranges::find_if(pieces, isOther))->id});
    player.WaitForBoard();
    RemoteConfigManager::Instance().journey.hammer_unlock = 1;
    player.Play(player.GoodMove());
    player.Wait(5);
    EXPECT_TRUE(player.Sees("ReliveView"));

    player.Restart();
    player.WaitForBoard();
    // All three pieces are back, so the player can move again instead of returning to a lost
    // board.
    EXPECT_EQ(player.TheBoard().Pieces().size(), 3u);
    EXPECT_GT(player.TheBoard().CheckLeftCount(), 0);
}

TEST(ClassicTest, InvalidLevelsGiveAFallbackBoard)
{
    BoardPlayer player;
    TemporaryFolder folder;
    // The file holds one level without any content. It must exist before the folder is added, and
    // the restart then makes the game read it in place of the bundled one.
    Files::Write(folder.path + "/Assets/QNGame/Bundles/Configs/classiceasydata.json",
                 "{\"seqLevels\": [{}]}");
    Assets::AddFolder(folder.path);
    player.Restart(); // reloads the levels
    player.WaitForBoard();
    EXPECT_FALSE(player.Errors().empty());
    player.Play(player.GoodMove());
    EXPECT_EQ(Logic().InGameData->Score, 1);
    ConfigManager::Instance().easyModeConfig.gridConfig.method.clear(); // no faces
    // Without faces to deal from, the fallback must still fill its 6 by 8 grid with 48 tiles.
    EXPECT_EQ(TileGenerator::FallbackStage(ENumGameMode::Easy).board.GetTileCount(), 6 * 8);
}

TEST(ClassicTest, ADamagedGameKeepsItsStageAndScore)
{
    BoardPlayer player;
    player.ClearStage();
    player.Play(player.GoodMove());
    InGameData game = *Logic().InGameData;
    std::string text = App::LocalStorage->GetData("In_Game_Data", "");
    // Half of the text is no longer valid JSON. The stage must still be 2, since one stage was
    // cleared, and the score of the move after it must return as well.
    App::LocalStorage->SetData("In_Game_Data", text.substr(0, text.size() / 2));
    player.Restart();
    player.WaitForBoard();
    EXPECT_EQ(Logic().InGameData->Stage, 2);
    EXPECT_EQ(Logic().InGameData->Score, game.Score);
    EXPECT_FALSE(player.Errors().empty());
}

TEST(ClassicTest, HintShuffleAndHammerWork)
{
    BoardPlayer player;
    player.WaitForBoard();
    player.UnlockProps();
    PlayerData& owned = PlayerData::Instance();

    int hints = owned.HintProp.Count();
    // The finger with index 1 stays down while the button is tapped with the other one. It must
    // neither block the hint nor end it.
    Scene::Press({530, -1160}, 1); // a second finger that rests on the screen
    player.Wait(0.1f);
    player.Tap("obj_hint");
    player.Wait(2);
    EXPECT_TRUE(GameManager::Instance->IsHintStage());
    Scene::Release({530, -1160}, 1);
    player.Play(player.GoodMove()); // any touch ends the hint and also counts as a move
    EXPECT_FALSE(GameManager::Instance->IsHintStage());
    EXPECT_EQ(owned.HintProp.Count(), hints - 1);

    player.Wait(1);
    std::string before = Text(player.TheBoard());
    player.Tap("obj_shuffle");
    player.WaitForBoard();
    EXPECT_TRUE(Text(player.TheBoard()) != before);
    player.ExpectConsistentBoard();

    // A copy, because the strike removes this piece from the board and its cell is needed
    // afterwards. The number of tiles it will take is also asked for in advance.
    const Piece piece = *player.TheBoard().Pieces()[0];
    auto alike = player.TheBoard().HammerTargets(piece).size();
    size_t tiles = player.TheBoard().Pieces().size();
    player.Tap("obj_hammer");
    player.Wait(0.5f);
    player.TapCell(piece.cell);
    player.Wait(1.5f);
    EXPECT_EQ(player.TheBoard().Pieces().size(), tiles - alike);
    // A hammer strike cannot be undone, and neither can the moves before it: the whole history is
    // dropped.
    EXPECT_TRUE(Logic().InGameData->UndoHistory.empty());
    player.ExpectConsistentBoard();
}

// No prop is spent by a second finger during a move, nor by a press after the last move.
TEST(ClassicTest, PropsCannotBeUsedDuringAMove)
{
    BoardPlayer player;
    player.WaitForBoard();
    Move pair = player.GoodMove();
    // With just this pair on the board, the next move is also the last one.
    RestartWith(player, {pair.tile, pair.partner});
    player.WaitForBoard();
    // Both props are unlocked, so a tap on them can be refused just because of the move.
    RemoteConfigManager::Instance().journey = {.hammer_unlock = 1, .hint_unlock = 1};
    GameManager& game = *GameManager::Instance;
    int hints = PlayerData::Instance().HintProp.Count();
    auto tapProps = [&] {
        for (const char* prop : {"obj_hint", "obj_hammer"})
        {
            // The tap comes from the finger with index 1, while index 0 may still hold the tile.
            Vec2 at = Scene::Root().Child(prop)->WorldPosition();
            Scene::Press(at, 1);
            Scene::Release(at, 1);
        }
        EXPECT_FALSE(game.IsInMask());
        EXPECT_EQ(PlayerData::Instance().HintProp.Count(), hints);
    };
    Vec2 tile = game.Tiles().TileOf(pair.tile)->node.WorldPosition();
    Scene::Press(tile);
    tapProps();
    Scene::Release(tile);
    // The touch above may already have removed the pair. If not, a move is played, so the second
    // round of taps comes after the last move either way.
    if (game.board.GetTileCount())
        player.Play(player.GoodMove());
    tapProps();
    player.Wait(0.1f); // its sounds are still loading
}

TEST(ClassicTest, HammerOfARevivalCannotBeCanceled)
{
    BoardPlayer player;
    player.WaitForBoard();
    RemoteConfigManager::Instance().journey.hammer_unlock = 1;
    // Looked up before the move, because the partner is gone afterwards. The board doesn't change
    // between the two calls of GoodMove, which are expected to give the same pair.
    Cell empty = player.TheBoard().Find(player.GoodMove().partner)->cell;
    player.Play(player.GoodMove());
    player.Wait(1);
    Logic().ProcessCareerOver();
    player.Wait(4);
    player.Tap("btn_UseHammerCount");
    // The first tap on the board comes 0.3 seconds after the button and must have no effect. The
    // last one comes after a full second and strikes.
    player.Wait(0.3f);
    player.TapCell(player.TheBoard().Pieces()[0]->cell); // as in a double tap on the button
    EXPECT_TRUE(GameManager::Instance->IsHammerSelectMode());
    player.Wait(0.7f);
    player.TapCell(empty); // would cancel the hammer otherwise
    EXPECT_TRUE(GameManager::Instance->IsHammerSelectMode());
    player.TapCell(player.TheBoard().Pieces()[0]->cell);
    EXPECT_FALSE(GameManager::Instance->IsHammerSelectMode());
}

// Nobody has to pay for a second hammer at once.
TEST(ClassicTest, AHammerRevivesALostGame)
{
    BoardPlayer player;
    player.WaitForBoard();
    RemoteConfigManager::Instance().journey.hammer_unlock = 1;
    GameProp& hammer = PlayerData::Instance().HammerProp;
    GameManager& game = *GameManager::Instance;
    PlayerData::Instance().CoinData.SetCoin(1000);
    // In the row a b c a b c, taking any one face away leaves two faces that still block each
    // other. Two strikes are needed, so the offer makes sense to a player who owns two hammers,
    // but not with one or none.
    for (auto [owned, isOffered] : {std::pair{2, true}, {1, false}, {0, false}})
    {
        hammer.Use(hammer.Count(), "");
        hammer.ReliveAdd("", owned);
        game.board = MakeBoard("a b c a b c");
        EXPECT_EQ(Logic().CanShowReliveView(), isOffered) << owned;
    }

    // Here one strike can be enough: without b, the two a face each other, and so do the two c.
    // Without a, the row b c b c is left and nothing fits.
    ShowBoard(MakeBoard("a b a c b c"));
    Logic().ProcessCareerOver();
    player.Wait(4);
    player.Tap("btn_UseHammerCoin");
    player.Wait(1);
    player.TapCell({0, 0}); // after this strike, the game would be lost again
    // The hammer that was just bought is still there, so the tap on a was refused. The tap on b is
    // accepted and spends it.
    EXPECT_EQ(hammer.Count(), 1);
    player.TapCell({1, 0});
    EXPECT_EQ(hammer.Count(), 0);
    EXPECT_GT(game.board.CheckLeftCount(), 0);
}

TEST(JourneyTest, UndoRestoresBoardAndScore)
{
    BoardPlayer player;
    player.WaitForBoard();
    player.UnlockProps();
    Logic().EndGame(EEndPath::OnlyExit);
    JourneyLogic::SaveCurrentStage(40);
    Logic().CreateJourneyGame();
    player.WaitForBoard();
    // Guide steps come first, so that the text taken below is the board right before the move to
    // undo.
    player.FollowGuide();

    std::string before = Text(player.TheBoard());
    player.Play(player.GoodMove());
    player.FinishMove();
    player.Wait(1);
    player.Tap("obj_undo");
    player.Wait(0.5f);
    EXPECT_TRUE(Text(player.TheBoard()) == before);
    // One move was played and taken back, so the score must be zero again, not just the board.
    EXPECT_EQ(Logic().InGameData->Score, 0);
    player.ExpectConsistentBoard();
}

TEST(JourneyTest, LockedTileShakesWhenTouched)
{
    BoardPlayer player;
    player.WaitForBoard();
    Logic().EndGame(EEndPath::OnlyExit);
    JourneyLogic::SaveCurrentStage(10);
    Logic().CreateJourneyGame();
    player.WaitForBoard();
    auto pieces = player.TheBoard().Pieces();
    auto frozen = std::ranges::find(pieces, TileType::Lock, &Piece::type);
    // Ends the test if the stage has no locked tile; the end iterator must not be dereferenced
    // below.
    ASSERT_NE(frozen, pieces.end());
    Ref<Node> card = GameManager::Instance->Tiles().TileOf((*frozen)->id)->node.Child("an_card");
    Vec2 rest = card->position;
    player.TapCell((*frozen)->cell);
    // Short enough to catch the card in motion. Later it would be at rest again, and the check
    // would fail.
    player.Wait(0.05f);
    EXPECT_TRUE(card->position != rest || card->rotation != 0);
}

// Plays random moves to the end, with the parameter as the base of the seed.
class RandomGames : public testing::TestWithParam<int>
{
};

// The seed also selects the level. Moves follow each other faster than their animations.
TEST_P(RandomGames, ScreenMatchesTheBoardAfterEachMove)
{
    BoardPlayer player;
    player.WaitForBoard();
    for (int i = 0; i < 5; ++i)
    {
        // Five seeds per parameter, such as 300 to 304 for parameter 3, so no two games share one.
        // Seeding before the stage is drawn makes level and moves repeatable.
        Random::Seed(unsigned(GetParam() * 100 + i));
        Logic().EndGame(EEndPath::OnlyExit);
        JourneyLogic::SaveCurrentStage(Random::Int(1, 121));
        Logic().CreateJourneyGame();
        player.WaitForBoard();
        // FinishMove ends the loop when the game is over. The limit of 100 moves stops a game in
        // which moves have no effect, and the assertion after the loop then reports it.
        for (int move = 0; move < 100 && player.FinishMove(); ++move)
        {
            player.ExpectConsistentBoard();
            player.FollowGuide();
            // The list is taken after the guide, whose steps may change the board. It must not be
            // empty, because a board without a move should have ended the game.
            std::vector<Move> moves = player.AllMoves();
            ASSERT_FALSE(moves.empty()) << "the game should be over";
            player.Play(moves[Random::Int(0, int(moves.size()))]);
        }
        ASSERT_FALSE(Logic().IsGameActive) << "a move was refused";
    }
}

INSTANTIATE_TEST_SUITE_P(All, RandomGames, testing::Range(0, 20));

} // namespace
} // namespace game
