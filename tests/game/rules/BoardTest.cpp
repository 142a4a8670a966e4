/*
 * Checks the rules of the board: which tiles match, how they slide, and what a move, the hammer
 * and a shuffle do to tiles, link groups and hidden faces. Boards are written as text with a slash
 * between rows, and many results are compared as text again; cells are given as column and row.
 * Play turns cells into the tile IDs that a move needs. FindSlide and the match searches only
 * describe what is possible, and the board changes when a move is played.
 */
#include "engine/values/Random.h"
#include "game/rules/LinkGroup.h"
#include "rules/BoardText.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <set>

namespace game
{

// GoogleTest finds this operator through the namespace of Cell. That lookup ignores unnamed
// namespaces, so it has to stay outside the one below.
static std::ostream& operator<<(std::ostream& out, Cell cell)
{
    return out << "(" << cell.x << "," << cell.y << ")";
}

namespace
{

using enum TileDirection;

std::vector<Cell> CellsOf(const std::vector<const Piece*>& pieces)
{
    std::vector<Cell> cells;
    for (const Piece* piece : pieces)
        cells.push_back(piece->cell);
    return cells;
}

// Both cells must hold a tile, as the pointers are used unchecked. By default the tile does not
// slide and is matched from where it is.
std::optional<MoveResult> Play(Board& board, Cell tile, Cell partner, TileDirection towards = None,
                               int distance = 0)
{
    return board.Play({board.At(tile)->id, board.At(partner)->id, towards, distance});
}

TEST(BoardTest, EachTileHasItsOwnId)
{
    Board board(2, 1);
    EXPECT_TRUE(board.Add({.id = 1, .cell = {0, 0}}));
    EXPECT_TRUE(board.Add({.cell = {1, 0}}));
    EXPECT_NE(board.At({0, 0})->id, board.At({1, 0})->id);
}

TEST(BoardTest, UnpairedTilesAreFound)
{
    EXPECT_FALSE(MakeBoard("a # a / b! . b?").HasUnpairedTile());
    EXPECT_TRUE(MakeBoard("a a a b").HasUnpairedTile());
    // One tile is hidden, and the deck is dealt from its front: c appears, so a and c stay single.
    // With the deck ac it is an a that appears.
    EXPECT_TRUE(MakeBoard("a+ b b", "ca").HasUnpairedTile());
    EXPECT_FALSE(MakeBoard("a+ b b", "ac").HasUnpairedTile()) << "the last hidden face is never dealt";
}

TEST(BoardTest, TilesMatchInLineOfSight)
{
    const struct
    {
        const char* board;
        Cell tile;
        std::vector<Cell> partners;
    } cases[] = {
        {"a a", {0, 0}, {{1, 0}}},
        {"a . . a", {3, 0}, {{0, 0}}},
        {"a b a", {0, 0}, {}},
        {"a # a", {0, 0}, {}},
        {"a . / . a", {0, 0}, {}},
        {". a . / a a a / . . . / . a .", {1, 1}, {{0, 1}, {2, 1}, {1, 3}, {1, 0}}}, // order of preference
        {"a! . a", {2, 0}, {{0, 0}}},
        {"a! . a", {0, 0}, {}}, // a locked tile has no partners
        {"a a?", {0, 0}, {{1, 0}}},
        {"a7 a7", {0, 0}, {{1, 0}}},
        {"a #", {0, 0}, {}}, // an obstacle, though its face is a, too
    };
    // Partners are listed left, right, down, up, whatever their distance: (1,3) is two cells away
    // and still comes before the neighbor (1,0).
    for (const auto& [text, tile, partners] : cases)
    {
        Board board = MakeBoard(text);
        EXPECT_EQ(CellsOf(board.FindMatches(*board.At(tile))), partners) << text;
    }
}

TEST(BoardTest, SlidePushesTilesInItsWayAndLinkedOnes)
{
    const struct
    {
        const char* board;
        Cell tile;
        TileDirection towards;
        const char* atTheEnd;
    } cases[] = {
        {"a . .", {0, 0}, Right, ". . a"},
        {"a b c . . d .", {0, 0}, Right, ". . a b c d ."}, // they stop at the tile behind the gap
        {"a b c . .", {1, 0}, Right, "a . . b c"},
        {"a b . .", {0, 0}, Left, "a b . ."},
        {"a . / b . / . . / # .", {0, 0}, Down, ". . / a . / b . / # ."},
        {"a b! .", {0, 0}, Right, "a b! ."},
        {"a! .", {0, 0}, Right, "a! ."},
        {"a # .", {0, 0}, Right, "a # ."},
        {"a1 . . / b1 . c", {0, 0}, Right, ". a1 . / . b1 c"}, // b1 stops both linked tiles
        {"a1 . . / b1 # .", {0, 0}, Right, "a1 . . / b1 # ."},
        {"a1 . . / b1 c . / . d .", {0, 0}, Right, ". a1 . / . b1 c / . d ."}, // b1 pushes others
        {"a b1 . / . c1 .", {0, 0}, Right, ". a b1 / . . c1"}, // a pushed tile moves its linked tiles
        {"a1 . b2 . / c1 d2 . .", {0, 0}, Right, ". a1 . b2 / . c1 d2 ."},
    };
    // All pieces of a slide move by the same distance, so the one with the least room limits the
    // others: in "a1 . . / b1 . c" b1 has one free cell, and a1 stops after one cell, too.
    for (const auto& [text, tile, towards, atTheEnd] : cases)
    {
        Board board = MakeBoard(text);
        Slide slide = board.FindSlide(*board.At(tile), towards);
        EXPECT_EQ(TextOf(board, slide, slide.maxDistance), atTheEnd) << text;
        // The list can be empty when nothing can move; otherwise the dragged tile comes first.
        if (!slide.pieces.empty())
            EXPECT_EQ(slide.pieces[0]->cell, tile) << text;
    }
}

TEST(BoardTest, TilesThatMoveAlongDoNotMatch)
{
    Board board = MakeBoard("a b . . / . . . a / . . b .");
    Slide slide = board.FindSlide(*board.At({0, 0}), Right);
    // The pushed b now stands above the b at (2,2), but only the dragged tile is matched, and a
    // sees no other a.
    EXPECT_TRUE(board.FindMatchesAfter(slide, 1).empty());
    slide = board.FindSlide(*board.At({1, 0}), Right);
    EXPECT_EQ(CellsOf(board.FindMatchesAfter(slide, 1)), (std::vector<Cell>{{2, 2}}));

    // After the push no obstacle separates them, but linked tiles are no partners.
    board = MakeBoard("a1 # a1 / b1 c1 b1 / . . . / . . .");
    slide = board.FindSlide(*board.At({0, 0}), Down);
    // The linked block fills two of the four rows, which leaves two to slide.
    ASSERT_EQ(slide.maxDistance, 2);
    EXPECT_TRUE(board.FindMatchesAfter(slide, 1).empty());
}

TEST(BoardTest, MoveLengthIncludesTheSlide)
{
    Board board = MakeBoard("a . . . / . . . . / . . . a");
    auto result = Play(board, {0, 0}, {3, 2}, Right, 3);
    ASSERT_TRUE(result);
    // 3 cells of sliding and 2 more down to the partner.
    EXPECT_EQ(result->length, 5);
    EXPECT_EQ(result->tile.cell, (Cell{3, 0}));
    EXPECT_EQ(board.GetTileCount(), 0);
}

TEST(BoardTest, IllegalMovesChangeNothing)
{
    Board board = MakeBoard("a b . a / . . . .");
    Board before = board;
    int a = board.At({0, 0})->id, b = board.At({1, 0})->id, other = board.At({3, 0})->id;
    // In this order: b is in between, the faces differ, a tile with itself, unknown IDs, a slide
    // of 2 where b can be pushed by only one cell, a negative distance and a diagonal.
    for (const Move& move :
         {Move{a, other}, Move{a, b}, Move{a, a}, Move{a, 99}, Move{99, a}, Move{a, other, Right, 2},
          Move{a, other, Right, -1}, Move{a, other, RightDown, 1}})
        EXPECT_FALSE(board.Play(move));
    EXPECT_TRUE(board == before);
}

TEST(BoardTest, FindMovePrefersMovesWithoutASlide)
{
    Board board = MakeBoard("a . . a / b c . . / . b . c / . . . .");
    auto hint = [&](Cell cell) { return board.FindMove(*board.At(cell)); };
    auto id = [&](Cell cell) { return board.At(cell)->id; };
    EXPECT_EQ(hint({0, 0}), (Move{id({0, 0}), id({3, 0})}));
    // One step down brings this b into the row of the other b.
    EXPECT_EQ(hint({0, 1}), (Move{id({0, 1}), id({1, 2}), Down, 1}));
    EXPECT_EQ(hint({3, 2}), (Move{id({3, 2}), id({1, 1}), Up, 1}));

    EXPECT_EQ(board.FindMoves(10).size(), 3); // counts each pair once
    EXPECT_EQ(board.FindMoves(2).size(), 2);
    // Counts the tiles that can start a move and not the pairs, so three pairs give 6. A pair with
    // a locked tile gives 1, as in the next test.
    EXPECT_EQ(board.CheckLeftCount(), 6);
}

TEST(BoardTest, CheckLeftCountIsZeroWithoutAMove)
{
    for (const char* text : {"a! a!", "a # a", "a b / b a", "a! b! a"})
        EXPECT_EQ(MakeBoard(text).CheckLeftCount(), 0) << text;
    EXPECT_EQ(MakeBoard("a! . a").CheckLeftCount(), 1);
    EXPECT_EQ(MakeBoard("# #").GetTileCount(), 0);
}

TEST(BoardTest, MagicMoveSlidesAllTiles)
{
    const char* start = "b c . d / a^ . a^ # / e! f . g / . h . .";
    Board board = MakeBoard(start);
    auto result = Play(board, {0, 1}, {2, 1});
    ASSERT_TRUE(result);
    // Both arrows point up. f and h move up by one cell, the locked e stays, and g is held by the
    // obstacle above it.
    EXPECT_EQ(TextOf(board), "b c . d / . f . # / e! h . g / . . . .");
    EXPECT_EQ(result->magicSteps.size(), 2);
    board.Undo(result->undo);
    EXPECT_EQ(TextOf(board), start);

    for (auto [text, after] :
         {std::pair("a> b . c . / a> . . . .", ". . . b c / . . . . ."),
          std::pair("a< b . c . / a< . . . .", "b c . . . / . . . . ."),
          std::pair("av b . c . / av . . . .", ". . . . . / . b . c ."),
          std::pair("a b . c . / a< . . . .", ". b . c . / . . . . .")}) // no effect as a partner
    {
        board = MakeBoard(text);
        ASSERT_TRUE(Play(board, {0, 0}, {0, 1}));
        EXPECT_EQ(TextOf(board), after);
    }
}

TEST(BoardTest, MagicMoveSplitsLinkGroups)
{
    const char* start = "a> c7 . . / a> c7 d .";
    Board board = MakeBoard(start);
    auto result = Play(board, {0, 0}, {0, 1});
    ASSERT_TRUE(result);
    // Each tile slides on its own here: d keeps the lower c one cell back, so the two linked tiles
    // no longer touch, and one of them gets the new group 8.
    EXPECT_EQ(TextOf(board), ". . . c8 / . . c7 d");
    board.Undo(result->undo);
    EXPECT_EQ(TextOf(board), start);

    board = MakeBoard("a> . d / a> . b / c7 # . / . e . / c7 # .");
    ASSERT_TRUE(Play(board, {0, 0}, {0, 1}));
    EXPECT_EQ(TextOf(board), ". . d / . . b / c7 # . / . . e / c7 # .") << "a group that lay apart before";
}

TEST(BoardTest, LayeredTilesRevealTheDeck)
{
    Board board = MakeBoard("a++ a+ / b c", "bcb");
    auto result = Play(board, {0, 0}, {1, 0});
    ASSERT_TRUE(result);
    // Each + is one hidden tile. The deck bcb gives b to the first stack and c to the second, and
    // one b remains.
    EXPECT_EQ(TextOf(board), "b+ c / b c");
    EXPECT_EQ(board.LayeredDeck(), std::vector{1});
    EXPECT_EQ(result->uncovered.size(), 2);
    ASSERT_TRUE(Play(board, {0, 0}, {0, 1}));
    EXPECT_EQ(TextOf(board), "b c / . c");
}

TEST(BoardTest, SplitLinkGroupsGetUnusedNumbers)
{
    const char* start = "a1 b1 c1 d1 e4 / . b . . .";
    Board board = MakeBoard(start);
    auto result = Play(board, {1, 0}, {1, 1});
    ASSERT_TRUE(result);
    // Without b the group falls into two parts. a keeps the number 1, and c and d get 5, one above
    // the highest in use.
    EXPECT_EQ(TextOf(board), "a1 . c5 d5 e4 / . . . . .");
    EXPECT_EQ(result->undo.linkGroups, std::vector{5});
    board.Undo(result->undo);
    EXPECT_EQ(TextOf(board), start);

    board = MakeBoard("a1 b1 c1 / . b . / e31 . .");
    Play(board, {1, 0}, {1, 1});
    // Group numbers end at 31, so there is none above that of e, and c gets 2.
    EXPECT_EQ(TextOf(board), "a1 . c2 / . . . / e31 . .") << "a free number when the highest is taken";
}

TEST(BoardTest, JoinChangesTheLinkGroup)
{
    Piece piece{.type = TileType::Link, .param = 3};
    // Runs past 31 to show that a piece which changes its group again and again reports only the
    // latest one, also after the wrap to 0.
    for (int group = 4; group < 40; ++group)
    {
        EXPECT_EQ(LinkGroup::Of(piece), (group - 1) % 32);
        LinkGroup::Join(piece, group % 32);
    }
}

TEST(BoardTest, HammerRemovesAllTilesOfAFace)
{
    Board board = MakeBoard("a a! # / b+ a+ a / c++ . .", "acab");
    int total = 4;
    auto result = board.Hammer(board.At({2, 1})->id);
    EXPECT_EQ(result.removed.size(), 4);
    EXPECT_EQ(result.removed[0].cell, (Cell{2, 1}));
    // The hidden tiles with this face go as well; the deck had two of them.
    EXPECT_EQ(std::ranges::count(board.LayeredDeck(), 0), 0);
    int hidden = 0, faces = int(board.LayeredDeck().size());
    for (const Piece* piece : board.Pieces())
        hidden += int(piece->param);
    EXPECT_EQ(hidden, faces) << "the deck has one face for each hidden tile";
    EXPECT_LT(faces, total);

    board = MakeBoard("a< a> a< / . . b");
    board.Hammer(board.At({0, 0})->id);
    EXPECT_EQ(TextOf(board), "a> . . / b . .") << "arrows of another direction stay, but slide";
    EXPECT_TRUE(MakeBoard("#").Hammer(InitialSpecialTileId).removed.empty());
}

TEST(BoardTest, ShuffleLeavesPairsInLineOfSight)
{
    for (unsigned seed = 0; seed < 50; ++seed)
    {
        engine::Random::Seed(seed);
        Board board = MakeBoard("a b c d e f / g h i j k l / a b c d e f / g h i j k l");
        auto result = board.Shuffle();
        EXPECT_EQ(result.pairs, 2) << result.error;
        int inSight = 0;
        std::multiset<int> faces;
        for (const Piece* piece : board.Pieces())
        {
            inSight += !board.FindMatches(*piece).empty();
            faces.insert(piece->face);
        }
        // Two pairs make four tiles with a partner in sight. Chance may add more, so this is only
        // a lower limit.
        EXPECT_GE(inSight, 4);
        for (int face = 0; face < 12; ++face)
            EXPECT_EQ(faces.count(face), 2);
    }
}

TEST(BoardTest, ShuffleRejectsUnsuitableBoards)
{
    const std::pair<const char*, const char*> cases[] = {
        {"a . / . a", "[Shuffle] Need 1 direct pairs, selected 0."},
        {"a b a", "[Shuffle] Remaining tile count must be positive and even: 3."},
        {". .", "[Shuffle] Remaining tile count must be positive and even: 0."},
        {"a a a b", "[Shuffle] Every tile pattern count must be even."},
        {"a a / b b!", "[Shuffle] Unsupported tile at (1,1)."},
    };
    for (const auto& [text, error] : cases)
    {
        Board board = MakeBoard(text);
        EXPECT_EQ(board.Shuffle().error, error);
        // A rejected shuffle leaves the board as it was.
        EXPECT_EQ(TextOf(board), text);
    }
}

// The rows have no gaps, so only neighbors can match.
TEST(BoardTest, FindsTheTilesToHammerInALostGame)
{
    for (const auto& [text, rescues] :
         {std::pair{"a b a b", "abab"}, {"a b a c b c", "bb"}, {"a b c a b c", ""}})
    {
        // In the second case only b helps: without it the two a see each other, while removing a
        // or c leaves other tiles between the remaining pairs.
        const Board board = MakeBoard(text);
        std::string faces;
        for (int id : board.FindRescues())
            faces += char('a' + board.Find(id)->face);
        EXPECT_EQ(faces, rescues) << text;
    }
}

// A strike of the hammer takes hidden tiles from random stacks.
TEST(BoardTest, TheHammerDoesTheSameOnACopy)
{
    const Board board = MakeBoard("a++ b++ c++ d++", "aabbccdd");
    Board expected = board;
    expected.Hammer(board.At({0, 0})->id);
    // Repeated because a single equal result could be chance: the random choice has to depend on
    // the board alone.
    for (int i = 0; i < 20; ++i)
    {
        Board copy = board;
        copy.Hammer(board.At({0, 0})->id);
        EXPECT_EQ(TextOf(copy), TextOf(expected));
    }
}

TEST(BoardTest, InvalidSaveChangesNothing)
{
    GridSaveData valid = MakeBoard("a b+ / # a", "b").Save();
    Board board = MakeBoard("c c / . .");
    // Each kind of damage is done to a fresh copy, so a rejection has just one cause, and the
    // board must still show its old tiles.
    auto rejects = [&](auto damage) {
        GridSaveData damaged = valid;
        damage(damaged);
        bool isRejected = !board.Restore(damaged).empty();
        return isRejected && TextOf(board) == "c c / . .";
    };
    EXPECT_TRUE(rejects([](auto& data) { data.tiles[0].cell.x = 2; }));
    EXPECT_TRUE(rejects([](auto& data) { data.tiles[0].cell = data.tiles[1].cell; }));
    EXPECT_TRUE(rejects([](auto& data) { data.tiles[0].id = data.tiles[1].id; }));
    EXPECT_TRUE(rejects([](auto& data) { data.tiles[0].id = 0; }));
    EXPECT_TRUE(rejects([](auto& data) { data.tiles[0].face = -1; }));
    EXPECT_TRUE(rejects([](auto& data) { data.tiles[0].type = TileType(-1); }));
    EXPECT_TRUE(rejects([](auto& data) { data.layeredDeck.clear(); }));
    EXPECT_TRUE(rejects([](auto& data) { data.layeredDeck = {-1}; }));

    valid.currentNormalTileId = 0; // IDs in use are not assigned again
    EXPECT_EQ(board.Restore(valid), "");
    // The save has three normal tiles, so the counter has to rise from 0 to 3.
    EXPECT_EQ(board.Save().currentNormalTileId, 3);
}

} // namespace
} // namespace game
