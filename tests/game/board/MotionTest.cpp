/*
 * Runs tile animations on small boards written as text, and compares what is drawn with the
 * board's data. A test deals a board, starts a move by touch or directly through the elimination
 * handler, lets some time pass, and then measures positions, counts tiles or reads the board back
 * as text. The board's data changes at once while the tiles follow over several frames, so the
 * waiting times decide which moment of an animation is examined.
 */
#include "engine/values/Format.h"
#include "framework/App.h"
#include "game/BoardPlayer.h"
#include "game/FakeAdsSdk.h"
#include "game/board/TileEliminationHandler.h"
#include "game/board/TileManager.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/RemoteConfigManager.h"
#include "game/rules/BoardText.h"

namespace game
{
namespace
{

// Animations of tiles on small boards, in the notation of BoardText.h.
class MotionTest : public testing::Test
{
protected:
    BoardPlayer player;

    static GameManager& Game() { return *GameManager::Instance; }

    // Ends the running game and starts a new one, so score, time and undo history don't carry over
    // from an earlier call. The board that the new game deals is awaited first and then replaced
    // by the one in the text.
    void Deal(const std::string& text)
    {
        player.Wait(0.5f);
        GameLogic::Instance().EndGame(EEndPath::Fail);
        GameLogic::Instance().CreateGame(ENumGameStyle::Classic, ENumGameMode::Easy, EStartPath::Play);
        player.WaitForBoard();
        player.UnlockProps();
        ShowBoard(MakeBoard(text));
    }

    static int IdAt(Cell cell) { return Game().board.At(cell)->id; }

    // Starts a move by piece ids without any touch. Direction and distance say how far the tile
    // slides before it meets its partner; the defaults stand for a pair that needs no slide.
    static void Play(Cell tile, Cell partner, TileDirection direction = TileDirection::None, int distance = 0)
    {
        Game().Elimination().Play({IdAt(tile), IdAt(partner), direction, distance});
    }

    // The distance between a tile and a cell, in cells.
    static float Distance(int id, Cell cell)
    {
        return Length(Game().Tiles().TileOf(id)->node.position - Game().Tiles().GridToUIPosition(cell)) /
               Game().gridConfig.Pitch();
    }
};

TEST_F(MotionTest, PlayTimeCountsFromTheDealToTheEnd)
{
    int seconds = 0;
    for (int i = 0; i < 5; ++i) // each takes about a second
    {
        Deal("a a");
        seconds += GameLogic::Instance().InGameData->DurationSeconds;
    }
    // The durations of five separate games are added up. More than 2 is enough, which leaves room
    // for parts of a second that are not counted.
    EXPECT_GT(seconds, 2);
    // From here on the clock must stand still, although three more seconds of frames follow.
    GameLogic::Instance().Halt();
    seconds = GameLogic::Instance().InGameData->DurationSeconds;
    player.Wait(3);
    EXPECT_EQ(GameLogic::Instance().InGameData->DurationSeconds, seconds);
}

TEST_F(MotionTest, AShuffledBoardIsDealtInAgain)
{
    Deal("a b c d e f / f e d c b a / . g h . h g");
    Ref<Tile> dragged = Game().Tiles().TileOf(IdAt({0, 0}));
    dragged->node.position += {50, 0};
    Game().Tiles().ShowBoard(); // it springs back
    std::string start = TextOf(Game().board);
    const int seconds = GameLogic::Instance().InGameData->DurationSeconds;
    GameLogic::Instance().UseShuffle();
    EXPECT_NE(TextOf(Game().board), start);
    // No frame has passed since the shuffle, so the tiles must already be invisible. Otherwise the
    // new order would flash up before it is dealt in.
    for (const Ref<Tile>& tile : Game().node.GetAll<Tile>())
        EXPECT_EQ(tile->node.alpha, 0);
    player.WaitForBoard();
    EXPECT_GT(GameLogic::Instance().InGameData->DurationSeconds, seconds) << "a shuffle is play time, too";
    player.ExpectConsistentBoard();
}

TEST_F(MotionTest, UndoPlaysTheMoveInReverse)
{
    Deal("a b . . . / . . . a . / c c b . .");
    int tile = IdAt({0, 0}), pushed = IdAt({1, 0});
    // The first tile slides from column 0 to 3, above its partner, and pushes b from column 1 to
    // 4.
    Play({0, 0}, {3, 1}, TileDirection::Right, 3);
    player.Wait(1);
    GameLogic::Instance().UseUndo();
    player.Wait(0.1f);
    // Early in the undo the tile is back where the pair met, and the pushed one has not left
    // column 4 yet.
    EXPECT_LT(Distance(tile, {3, 0}), 0.1f);
    EXPECT_EQ(Distance(pushed, {4, 0}), 0);
    player.Wait(0.2f);
    // Both have the same three cells to travel, so at any moment of the way back their remaining
    // distances must agree.
    EXPECT_NEAR(Distance(tile, {0, 0}), Distance(pushed, {1, 0}), 0.01f)
        << "the tile that it had pushed moves back with it";
    player.Wait(0.3f);
    player.ExpectConsistentBoard();
}

TEST_F(MotionTest, TwoQuickUndosRestoreTheBoard)
{
    Deal("a b . c / . a c . / d d . b");
    std::string start = TextOf(Game().board);
    // Moves a to column 1 above its partner and b from column 1 to 2. The next move brings c to
    // column 2 and b back to column 1, so both undos have to animate the same b.
    Play({0, 0}, {1, 1}, TileDirection::Right, 1);
    player.Wait(1);
    Play({3, 0}, {2, 1}, TileDirection::Left, 1); // pushes the same tile back
    player.Wait(1);
    // No frame runs between the two calls: the second undo starts while the first has not moved
    // anything yet.
    GameLogic::Instance().UseUndo();
    GameLogic::Instance().UseUndo();
    player.Wait(0.6f);
    EXPECT_EQ(TextOf(Game().board), start);
    player.ExpectConsistentBoard();
}

// With cloth, a removal takes almost a second.
TEST_F(MotionTest, UndoStopsTheRemoval)
{
    Deal("a? . . a / b b . .");
    int bursts = 0;
    App::Event->AddEvent(EventDefines::OnTileDestroy, App::Instance, [&] { ++bursts; });
    Play({0, 0}, {3, 0});
    // The removal is still under way at this moment. The undo must keep all four tiles, and the
    // destroy event must not arrive later from the interrupted animation.
    player.Wait(0.3f);
    GameLogic::Instance().UseUndo();
    player.Wait(0.02f);
    EXPECT_EQ(Game().node.GetAll<Tile>().size(), 4u);
    player.Wait(1);
    EXPECT_EQ(bursts, 0);
    player.ExpectConsistentBoard();
}

// Even if the finger has left the tile beside its cell.
TEST_F(MotionTest, APairMeetsInItsColumn)
{
    struct Case
    {
        const char* board;
        float dragged; // in cells
        int column;
    };
    // Dragged by 1.35 cells the tile belongs to column 1, by 0.35 to column 0; both times its
    // partner waits two rows below in that column.
    for (const Case& test : {Case{"a . . / . . . / . a .", 1.35f, 1}, {"a . . / . . . / a . .", 0.35f, 0}})
    {
        Deal(test.board);
        Ref<Tile> tile = Game().Tiles().TileOf(IdAt({0, 0}));
        const Vec2 from = tile->node.WorldPosition();
        const Vec2 to = from + Vec2{Game().gridConfig.Pitch() * test.dragged, 0};
        Scene::Press(from);
        Scene::Drag(to);
        Scene::Release(to);
        // The pair leaves the board's data on release, before its tiles have met on the screen.
        EXPECT_EQ(Game().board.GetTileCount(), 0);
        // The reference turns null when the tile is destroyed, and that alone ends the loop. Until
        // then the tile may move up or down but not sideways.
        for (; tile; Scene::Frame(0.01f))
            EXPECT_NEAR(tile->node.position.x, Game().Tiles().GridToUIPosition({test.column, 0}).x, 0.01f);
    }
}

TEST_F(MotionTest, TileSnapsToItsCellInMultiSelect)
{
    // In column 1 the dragged tile lies between two others of its face, one above and one below,
    // so the player has to choose.
    Deal("b a b / a . . / b a .");
    int tile = IdAt({0, 1});
    Vec2 from = Game().Tiles().TileOf(tile)->node.WorldPosition();
    // 1.3 cells is not a whole step, so the tile has to be pulled back by 0.3 to stand in column
    // 1.
    Vec2 to = from + Vec2{Game().gridConfig.Pitch() * 1.3f, 0};
    Scene::Press(from);
    Scene::Drag(to);
    Scene::Release(to);
    player.Wait(0.2f);
    ASSERT_TRUE(Game().IsMultipleSelectMode());
    EXPECT_EQ(Distance(tile, {1, 1}), 0);
}

// A finger that slips, or drags by less than half a cell, has moved nothing.
TEST_F(MotionTest, NudgedTilesStandInTheirCellsInMultiSelect)
{
    for (float dragged : {0.2f, 0.45f}) // in cells
    {
        // The pressed a can pair with the one to its left or the one two rows below, so even a tap
        // leads to a choice. The drag also shifts b and c to its right, which is why columns 2 to
        // 4 are checked.
        Deal("a . a b c . / . . . . . . / . . a b . c");
        const Vec2 from = Game().Tiles().TileOf(IdAt({2, 0}))->node.WorldPosition();
        const Vec2 to = from + Vec2{Game().gridConfig.Pitch() * dragged, 0};
        Scene::Press(from);
        Scene::Drag(to);
        Scene::Release(to);
        player.Wait(0.5f);
        ASSERT_TRUE(Game().IsMultipleSelectMode());
        for (int column : {2, 3, 4})
            EXPECT_EQ(Distance(IdAt({column, 0}), {column, 0}), 0) << dragged << ": " << column;
        Game().ExitMultiSelectMode();
    }
}

// A finger rarely moves exactly along the row or column that it is meant for.
TEST_F(MotionTest, DragFollowsItsMainDirection)
{
    struct Case
    {
        const char* what;
        std::vector<Vec2> way; // in cells, from the tile
        const char *before, *after;
    };
    // Two columns to the left, the tile stands below the a in the corner and pairs with it. If the
    // drag were taken as vertical or as a tap, the a right below would go instead.
    constexpr const char *board = "a . . / . . a / . . a / b c b", *moved = ". . . / . . . / . . a / b c b";
    // 0.6 of a cell upwards would round to the top row, in line with the other a. The board must
    // stay unchanged, because the drag had already begun sideways.
    constexpr const char* other = "a . . / . . a / b c .";
    for (const Case& test : {Case{"begins a little upwards", {{0, 0.15f}, {-2, 0.15f}}, board, moved},
                             {"after a detour", {{-1, 0}, {0, 0.15f}, {-2, 0.15f}}, board, moved},
                             {"taken back, then half a cell up", {{-2, 0}, {0, 0}, {0, 0.6f}}, other, other}})
    {
        SCOPED_TRACE(test.what);
        Deal(test.before);
        const Vec2 from = Game().Tiles().TileOf(IdAt({2, 1}))->node.WorldPosition();
        Scene::Press(from);
        for (Vec2 point : test.way)
            Scene::Drag(from + point * Game().gridConfig.Pitch());
        Scene::Release(from + test.way.back() * Game().gridConfig.Pitch());
        player.Wait(1);
        EXPECT_EQ(TextOf(Game().board), test.after);
    }
}

// The raised card of a stack covers the lower edge of the cell above.
TEST_F(MotionTest, PressTakesTheTileThatIsSeen)
{
    Deal("a a");
    struct Case
    {
        const char* what;
        std::vector<Vec2> presses; // in cells, from the upper left tile
        const char *before, *after;
    };
    // A press 0.45 cells below a cell's center still lies within that cell, but the raised stack
    // underneath is drawn there. Taking the stack pairs it with the a to its right and reveals the
    // hidden d. In the last case a choice is open, and the candidate in the upper cell must win
    // over the stack.
    for (const Case& test :
         {Case{"below a tile", {{1, 0.45f}}, "c b b / . a+ a / . . c", "c b b / . d . / . . c"},
          Case{"below an empty cell", {{1, 0.45f}}, "c . . / . a+ a / . . c", "c . . / . d . / . . c"},
          Case{"below a tile to choose",
               {{1, 0}, {2, 0.45f}},
               "a a a / . . b+ / . b .",
               "a . . / . . b+ / . b ."}})
    {
        SCOPED_TRACE(test.what);
        ShowBoard(MakeBoard(test.before, "d"));
        for (Vec2 press : test.presses)
        {
            // The cases count y downwards from the upper left cell while positions on the screen
            // grow upwards, hence the minus sign below.
            const float pitch = Game().gridConfig.Pitch();
            const Vec2 at = Game().Tiles().node.ToWorld(Game().Tiles().GridToUIPosition({}) +
                                                        Vec2{press.x, -press.y} * pitch);
            Scene::Press(at);
            Scene::Release(at);
            player.Wait(0.3f);
        }
        EXPECT_EQ(TextOf(Game().board), test.after);
    }
}

TEST_F(MotionTest, OnlyATapShowsTheTilesOfTheSameFace)
{
    // The tile stands at the left edge and is dragged outwards, so it cannot move in either case.
    // The length of the drag alone decides whether the other a reacts.
    for (auto [distance, isTap] : {std::pair{0.2f, true}, {0.8f, false}})
    {
        Deal("a b . / . a . / c c .");
        const Ref<Node> tile = &Game().Tiles().TileOf(IdAt({0, 0}))->node;
        const Vec2 from = tile->WorldPosition(), to = from + Vec2{-distance * Game().gridConfig.Pitch(), 0};
        Scene::Press(from);
        Scene::Drag(to);
        Scene::Release(to);
        player.Wait(0.1f);
        EXPECT_EQ(Game().Tiles().TileOf(IdAt({1, 1}))->node.Child("an_card")->rotation != 0, isTap);
    }
}

TEST_F(MotionTest, HintOfASlideLeavesNothingBehind)
{
    Deal("# . . . / a b c . / # . . . / . a . .");
    // Counting from the parent also finds tiles that the hint puts beside the board's own node.
    const size_t tiles = Game().node.Parent()->GetAll<Tile>().size();
    Game().ShowHint(false);
    player.Wait(1);
    EXPECT_GT(Game().node.Parent()->GetAll<Tile>().size(), tiles);
    Game().StopHint();
    player.Wait(0.1f);
    EXPECT_EQ(Game().node.Parent()->GetAll<Tile>().size(), tiles);
    // Tiles that were faded for the hint must be fully visible again.
    for (const Ref<Tile>& tile : Game().node.Parent()->GetAll<Tile>())
        EXPECT_EQ(tile->node.alpha, 1);
}

TEST_F(MotionTest, LongMovesArePraisedUnlessTheyClearTheStage)
{
    int praised = 0;
    App::Event->AddEvent(EventDefines::OnNewCongratulation, App::Instance, [&] { ++praised; });
    // All three moves cover the same distance. The first leaves a pair, the second leaves b and c
    // without a partner, and the third empties the board.
    for (auto [board, expected] : {std::pair{"av . . . . a / b . . . . b / . . . . . .", 1},
                                   {"a . . . . a / b . . . . c", 1}, // loses the game
                                   {"a . . . . a", 0}})
    {
        Deal(board);
        // Reset after the deal, so that just the move below is counted.
        praised = 0;
        Play({0, 0}, {5, 0});
        player.Wait(1);
        EXPECT_EQ(praised, expected) << board;
    }
}

// Only newly revealed cards rise.
TEST_F(MotionTest, AStackThatLosesHiddenCardsStaysAsItIs)
{
    Deal("a a");
    // The b at the left hides an a and a c. The hammer strikes every a, the hidden one included,
    // so the count falls from 2 to 1 while the top card stays b.
    ShowBoard(MakeBoard("a a / b++ b", "ac"));
    Game().Elimination().Hammer(IdAt({0, 0}));
    player.Wait(0.45f);
    const Ref<Tile> stack = Game().Tiles().TileOf(IdAt({0, 1}));
    EXPECT_EQ(stack->node.Child("txt_count")->text, "1");
    // The card must keep its raised position; an animation that lifts it anew would show a
    // different height at this moment.
    EXPECT_EQ(stack->node.Child("an_card")->position.y, 30);
}

// Its tiles are neither seen while an ad is shown, nor touched before they lie still.
TEST_F(MotionTest, TheNextStageStartsWithAnEmptyBoard)
{
    Deal("a . . . . a");
    // Installed after the deal, so the list of scenes holds just the ad between the two stages.
    auto ads = FakeAdsSdk::Install();
    RemoteConfigManager::Instance().iads = {.validation = 0, .imp_gap_s = 0};
    player.Wait(0.5f);
    Play({0, 0}, {5, 0});
    player.Wait(5);
    ASSERT_EQ(ads->scenes, std::vector<std::string>{"next_stage"});
    // The ad is still open here: the old pair is gone and the new stage must not have been dealt.
    EXPECT_TRUE(Game().node.GetAll<Tile>().empty());
    ads->CloseAd(true);
    player.WaitForBoard();
    player.ExpectConsistentBoard();
}

} // namespace
} // namespace game
