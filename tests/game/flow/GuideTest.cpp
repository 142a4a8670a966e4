/*
 * Plays the tutorial by searching its possible moves on copies of the board, by following the
 * animated hand, and by touching what it does not allow. Most of the work goes pair by pair:
 * GuideLogic says which tiles may move now, and a step ends when its pair is gone. ConfigManager
 * supplies the steps with their faces and texts. Finishing or skipping has to lead to the first
 * classic stage, while a replay has to lead back to the saved game.
 */
#include "../BoardPlayer.h"
#include "game/board/ConfigManager.h"
#include "game/board/TileDragController.h"
#include "game/board/TileManager.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include <set>

namespace game
{
namespace
{

// The kind of a move, as in the keys of the tutorial's texts.
std::string LessonOf(const Board& board, const Move& move)
{
    const Piece &tile = *board.Find(move.tile), &partner = *board.Find(move.partner);
    // A move with a distance needs a slide first. It is a push if the slide takes further pieces
    // along, and a drag if the tile moves alone.
    if (move.distance)
        return board.FindSlide(tile, move.direction).pieces.size() > 1 ? "push" : "drag";
    // Without a slide the tiles match where they are. Cells {2, 3} and {2, 4} differ by 1 in total
    // and are beside each other; any other sum means apart.
    Cell way = tile.cell - partner.cell;
    return std::abs(way.x) + std::abs(way.y) == 1 ? "beside" : "apart";
}

// Checks all ways through the tutorial: the text of each step must describe the move that is possible then.
void ExpectLessons(const Board& board, size_t step)
{
    const std::vector<GuideData>& steps = ConfigManager::Instance().guides;
    // With the last step done the board must be empty, so the steps have to cover exactly the
    // pairs on it.
    if (step == steps.size())
    {
        EXPECT_EQ(board.GetTileCount(), 0);
        return;
    }
    SCOPED_TRACE(steps[step].TapTip);
    std::set<int> tiles;
    for (const Move& move : BoardPlayer::AllMovesOf(board))
    {
        const Piece& tile = *board.Find(move.tile);
        // SpriteType counts from 1 and face from 0: a SpriteType of 3 selects the tiles with face
        // 2.
        if (tile.face != steps[step].SpriteType - 1)
            continue;
        tiles.insert(tile.id);
        // The text of the last step is not compared, but its move is still played.
        if (step + 1 < steps.size())
        {
            // The text is built from the move that FindMove picks for the tile, which need not be
            // the one the loop is trying.
            EXPECT_EQ("k_guide_" + LessonOf(board, *board.FindMove(tile)) + "_tip", steps[step].TapTip);
        }
        // Each branch plays on its own copy, so the next move of the loop starts from the same
        // position.
        Board next = board;
        ASSERT_TRUE(next.Play(move));
        ExpectLessons(next, step + 1);
    }
    // A tile can have several moves, so ids are collected in a set. Both tiles of one pair must be
    // playable, and no others with this face.
    EXPECT_EQ(tiles.size(), 2u);
}

TEST(GuideTest, TextOfEachStepFitsItsMove)
{
    BoardPlayer player(GamePlayer::Knows::Nothing);
    player.WaitForBoard();
    ExpectLessons(player.TheBoard(), 0);
}

// Makes the move that the animated hand shows.
void FollowHand(BoardPlayer& player)
{
    Ref<Node> hand = Scene::Root().Child("obj_hand");
    // Waits up to 250 * 0.02 = 5 seconds for the hand to appear.
    for (int i = 0; i < 250 && !hand->Visible(); ++i)
        player.Wait(0.02f);
    ASSERT_TRUE(hand->Visible());
    Vec2 from = hand->WorldPosition(), to = from;
    // The last position before the hand hides is the target. If the hand does not move, from and
    // to are equal and the gesture is a plain tap.
    for (int i = 0; i < 100 && hand->Visible(); ++i)
    {
        to = hand->WorldPosition();
        player.Wait(0.02f);
    }
    Scene::Press(from);
    Scene::Drag(to);
    Scene::Release(to);
    player.Wait(0.1f);
}

// The wait covers the end of the tutorial. Stage 1 shows that the tutorial itself was not counted
// as a stage.
void ExpectClassic(BoardPlayer& player)
{
    player.Wait(4);
    player.WaitForBoard();
    EXPECT_EQ(GameLogic::Instance().InGameData->GameStyle, ENumGameStyle::Classic);
    EXPECT_EQ(GameLogic::Instance().InGameData->Stage, 1);
    EXPECT_TRUE(GuideLogic::Instance().IsGuideCompleted());
}

TEST(GuideTest, FollowingTheHandCompletesIt)
{
    BoardPlayer player(GamePlayer::Knows::Nothing);
    player.WaitForBoard();
    for (int pairs = player.TheBoard().GetTileCount() / 2; pairs > 0; --pairs)
    {
        EXPECT_EQ(player.TheBoard().GetTileCount(), 2 * pairs);
        FollowHand(player);
    }
    EXPECT_EQ(player.TheBoard().GetTileCount(), 0);
    ExpectClassic(player);
}

TEST(GuideTest, TouchesOnOtherTilesAreIgnored)
{
    BoardPlayer player(GamePlayer::Knows::Nothing);
    player.WaitForBoard();
    for (int pairs = player.TheBoard().GetTileCount() / 2; pairs > 0; --pairs)
    {
        std::vector<Move> moves = player.AllMoves();
        // Drops the moves that the tutorial allows now. The remaining ones are played and must
        // change nothing.
        std::erase_if(moves, [&](const Move& move) {
            return GuideLogic::Instance().CheckCanMove(player.TheBoard().Find(move.tile));
        });
        for (const Move& move : moves)
            player.Play(move);
        // Walks over 6 columns and 5 rows, place 13 being cell {1, 2}, and taps just the empty
        // cells.
        for (int place = 0; place < 30; ++place)
            if (Cell cell{place % 6, place / 6}; !player.TheBoard().At(cell))
                player.TapCell(cell);
        EXPECT_EQ(player.TheBoard().GetTileCount(), 2 * pairs);
        FollowHand(player);
    }
    ExpectClassic(player);
}

TEST(GuideTest, TilesSlideOnlyAsTheHandShows)
{
    BoardPlayer player(GamePlayer::Knows::Nothing);
    player.WaitForBoard();
    TileManager& tiles = GameManager::Instance->Tiles();
    std::set<TileDirection> slides;
    for (int pairs = player.TheBoard().GetTileCount() / 2; pairs > 0; --pairs)
    {
        std::set<int> slid;
        // Drags each piece that may move now in the directions 1 to 4 and notes whether its tile
        // follows.
        for (const Piece* piece : player.TheBoard().Pieces())
            for (int towards = 1; GuideLogic::Instance().CheckCanMove(piece) && towards <= 4; ++towards)
            {
                const Node& tile = tiles.TileOf(piece->id)->node;
                const Vec2 from = tile.WorldPosition();
                const Cell step = OffsetOf(TileDirection(towards));
                Scene::Press(from);
                // The y is negated because cells and world coordinates count it in opposite
                // directions.
                Scene::Drag(from + Vec2{float(step.x), float(-step.y)} * 80);
                if (tile.WorldPosition() != from)
                {
                    EXPECT_EQ(player.TheBoard().FindMove(*piece)->direction, TileDirection(towards));
                    slides.insert(TileDirection(towards));
                    slid.insert(piece->id);
                }
                // Moves the tile back and clears the drag before the release, so that the trial
                // does not end in a real move and the next direction starts from the same board.
                Scene::Drag(from);
                GameManager::Instance->Drag().ResetDragData();
                Scene::Release(from);
            }
        EXPECT_LE(slid.size(), 1u) << "only one tile of the pair";
        FollowHand(player);
    }
    // Without this check the test would also pass if no tile had moved at all.
    EXPECT_FALSE(slides.empty());
}

TEST(GuideTest, SkippingStartsOneGame)
{
    BoardPlayer player(GamePlayer::Knows::Nothing);
    player.Wait(1.5f);
    Ref<Node> button = Scene::Root().Child("btn_skip");
    // Taken once before the taps, because the first tap may already remove the button.
    Vec2 skip = button->ToWorld(button->Area().Center());
    for (int i = 0; i < 3; ++i) // before the next game has started
    {
        Scene::Press(skip);
        Scene::Release(skip);
    }
    ExpectClassic(player);
}

TEST(GuideTest, KillRestartsItUnlessItWasCompleted)
{
    BoardPlayer player(GamePlayer::Knows::Nothing);
    player.WaitForBoard();
    int tiles = player.TheBoard().GetTileCount();
    FollowHand(player);
    player.GamePlayer::Restart();
    player.WaitForBoard();
    EXPECT_TRUE(GuideLogic::Instance().IsGuideActive());
    // A tutorial that was left half done starts over with its full board instead of going on after
    // the first pair.
    EXPECT_EQ(player.TheBoard().GetTileCount(), tiles);

    // Skipping counts as completing, so the next start shows the menu.
    player.Tap("btn_skip");
    player.GamePlayer::Restart();
    player.Wait(0.5f);
    EXPECT_TRUE(player.Sees("btn_new_game"));
}

TEST(GuideTest, ReplayReturnsToTheSavedGame)
{
    BoardPlayer player;
    player.WaitForBoard();
    player.Play(player.GoodMove());
    player.FinishMove();
    // Comparing the whole saved board as text also notices a moved tile, which a count of tiles
    // would miss.
    std::string saved = ToJson(player.TheBoard().Save());
    GuideLogic::Instance().ForceStartGuide(ENumGameStyle::Classic);
    player.Wait(1);
    player.WaitForBoard();
    ASSERT_TRUE(GuideLogic::Instance().IsGuideActive());
    player.Tap("btn_skip");
    player.Wait(1);
    player.WaitForBoard();
    EXPECT_EQ(ToJson(player.TheBoard().Save()), saved);
}

} // namespace
} // namespace game
