/*
 * Plays random games to their end and checks that moves, undo, saving and the count of tiles with
 * a move agree with each other and with a slow search. RandomGame fills a board from a seed and,
 * after each move, undoes it, replays it, restores a saved copy and lets PlainSearch count again.
 * PlainSearch works on its own copy of the pieces and tries slides cell by cell. At the end all
 * undo records, applied from the last to the first, must lead back to the first board. The random
 * choices depend only on the seed, which a failure prints.
 */
#include "game/rules/LinkGroup.h"
#include "rules/BoardText.h"
#include <algorithm>
#include <future>
#include <gtest/gtest.h>
#include <random>

namespace game
{
namespace
{

constexpr Cell allSides[] = {{0, -1}, {0, 1}, {-1, 0}, {1, 0}};

// A simple reference implementation that tries all moves on a grid surrounded by walls.
class PlainSearch
{
public:
    // The wall is one cell thick on each side, so a 3x2 board gets a 5x4 grid and cell {0, 0} lies
    // at index 6. A step off the board thus still hits a valid index.
    explicit PlainSearch(const Board& board)
        : _width(board.Width() + 2), _grid(_width * (board.Height() + 2), Wall)
    {
        for (int x = 0; x < board.Width(); ++x)
            for (int y = 0; y < board.Height(); ++y)
                At({x, y}) = Empty;
        for (const Piece* piece : board.Pieces())
        {
            At(piece->cell) = int(_tiles.size());
            _tiles.push_back(*piece);
        }
    }

    int CountTilesWithAMove()
    {
        int count = 0;
        for (int tile = 0; tile < int(_tiles.size()); ++tile)
        {
            // Tiles of the previous push are still listed, and SeesAMatch would ignore them as
            // partners.
            _moving.clear();
            count += CanMove(tile) && (SeesAMatch(tile) || std::ranges::any_of(allSides, [&](Cell side) {
                                           return FindsAMove(tile, side);
                                       }));
        }
        return count;
    }

private:
    static constexpr int Empty = -1, Wall = -2;

    int& At(Cell cell) { return _grid[(cell.y + 1) * _width + cell.x + 1]; }
    bool CanMove(int tile) const
    {
        return _tiles[tile].type != TileType::Obstacle && _tiles[tile].type != TileType::Lock;
    }
    bool IsMoving(int tile) const { return std::ranges::find(_moving, tile) != _moving.end(); }

    // Steps until the pushed tile sees a match or something blocks the way, then steps back as
    // far, because the next search needs the grid unchanged. Found on the third cell, steps is 3
    // and side {1, 0} leads back by {-3, 0}.
    bool FindsAMove(int pushed, Cell side)
    {
        _moving.clear();
        SetMoving(pushed, side);
        int steps = 0;
        bool isFound = false;
        for (; !isFound && CanStep(side); ++steps)
        {
            Step(side);
            isFound = SeesAMatch(pushed);
        }
        Step(side * -steps);
        return isFound;
    }

    // Collects what a push takes along: the tile ahead if it touches and can move, and all of a
    // link group, each in turn with its own neighbours. The first check ends the recursion, since
    // linked tiles lead back to each other. A tile met only later in the slide is not in the list,
    // so CanStep stops there.
    void SetMoving(int tile, Cell side)
    {
        if (IsMoving(tile))
            return;
        _moving.push_back(tile);
        int next = At(_tiles[tile].cell + side);
        if (next >= 0 && CanMove(next))
            SetMoving(next, side);
        for (int other = 0; _tiles[tile].type == TileType::Link && other < int(_tiles.size()); ++other)
            if (_tiles[other].type == TileType::Link &&
                LinkGroup::Of(_tiles[other]) == LinkGroup::Of(_tiles[tile]))
                SetMoving(other, side);
    }

    bool CanStep(Cell side)
    {
        return std::ranges::all_of(_moving, [&](int tile) {
            int next = At(_tiles[tile].cell + side);
            return next == Empty || (next >= 0 && IsMoving(next));
        });
    }

    void Step(Cell by)
    {
        // All old cells are cleared before any new one is written. In a single pass, the left of
        // two neighbours moving right would be erased again when the right one clears its old
        // cell.
        for (int tile : _moving)
            At(_tiles[tile].cell) = Empty;
        for (int tile : _moving)
            At(_tiles[tile].cell += by) = tile;
    }

    bool SeesAMatch(int tile)
    {
        return std::ranges::any_of(allSides, [&](Cell side) {
            Cell cell = _tiles[tile].cell + side;
            while (At(cell) == Empty)
                cell += side;
            int seen = At(cell);
            return seen >= 0 && _tiles[seen].face == _tiles[tile].face &&
                   _tiles[seen].type != TileType::Obstacle && !IsMoving(seen);
        });
    }

    int _width;
    std::vector<int> _grid; // index in _tiles, Empty or Wall
    std::vector<Piece> _tiles;
    std::vector<int> _moving;
};

// Plays random moves, and checks all invariants after each.
class RandomGame
{
public:
    RandomGame(unsigned seed, int width, int height) : _chance(seed), _board(width, height)
    {
        constexpr TileType kinds[] = {
            TileType::Normal, TileType::Normal,    TileType::Normal, TileType::Normal, TileType::Normal,
            TileType::Normal, TileType::Obstacle,  TileType::Puzzle, TileType::Lock,   TileType::Link,
            TileType::Link,   TileType::MagicMove, TileType::Layered};
        int faces = std::max(2, width * height / 6), filled = 50 + Below(50);
        std::vector<int> deck;
        for (int place = 0; place < width * height; ++place)
            if (Below(100) < filled)
            {
                Piece piece{.cell = {place / height, place % height},
                            .face = Below(faces),
                            .type = kinds[Below(int(std::size(kinds)))]};
                if (piece.type != TileType::Normal)
                    piece.param = 1 + Below(4);
                for (int i = 0; piece.type == TileType::Layered && i < piece.param; ++i)
                    deck.push_back(Below(faces));
                _board.Add(piece);
            }
        _board.SetLayeredDeck(deck);
    }

    void Play()
    {
        const Board start = _board;
        std::vector<UndoRecord> records;
        while (std::optional<Move> move = AnyMove())
        {
            const Board before = _board;
            auto result = _board.Play(*move);
            ASSERT_TRUE(result) << TextOf(before);
            const Board after = _board;
            _board.Undo(result->undo);
            ASSERT_TRUE(_board == before) << TextOf(before) << "\n"
                                          << TextOf(after) << "\n"
                                          << TextOf(_board);
            // Playing again shows that undo left nothing behind, and brings the game back to where
            // it goes on.
            _board.Play(*move);
            ASSERT_TRUE(_board == after) << TextOf(before);
            records.push_back(result->undo);

            Board restored(_board.Width(), _board.Height());
            if (_board.GetTileCount())
                ASSERT_EQ(restored.Restore(_board.Save()), "") << TextOf(_board);
            ASSERT_TRUE(!_board.GetTileCount() || restored == _board) << TextOf(_board);
            ASSERT_EQ(_board.CheckLeftCount(), PlainSearch(_board).CountTilesWithAMove()) << TextOf(_board);
        }
        ASSERT_EQ(PlainSearch(_board).CountTilesWithAMove(), 0) << TextOf(_board);
        for (; !records.empty(); records.pop_back())
            _board.Undo(records.back());
        ASSERT_TRUE(_board == start) << TextOf(start);
    }

private:
    int Below(int end) { return int(_chance() % unsigned(end)); }

    // A random move: one that a random push makes possible, or else a hint.
    std::optional<Move> AnyMove()
    {
        auto pieces = _board.Pieces();
        // Starts at a random piece and visits each once: with 5 pieces and first = 13 the order is
        // 3, 4, 0, 1, 2.
        for (size_t i = 0, first = _chance(); i < pieces.size(); ++i)
        {
            const Piece& piece = *pieces[(first + i) % pieces.size()];
            Slide slide = _board.FindSlide(piece, TileDirection(1 + Below(4)));
            for (int distance = slide.maxDistance; distance > 0; --distance)
                if (auto partners = _board.FindMatchesAfter(slide, distance); !partners.empty())
                    return Move{piece.id, partners.back()->id, slide.direction, distance};
            if (auto move = _board.FindMove(piece))
                return move;
        }
        return {};
    }

    std::mt19937 _chance;
    Board _board;
};

TEST(RandomGamesTest, UndoSaveAndTheEndOfTheGameAreAlwaysRight)
{
    auto play = [](unsigned part) {
        for (unsigned seed = part; seed < 10'000 && !testing::Test::HasFatalFailure(); seed += 8)
        {
            SCOPED_TRACE(seed);
            // Each part gets ten of these big boards, as its seeds come in steps of 8 and hit this
            // only once in 1000. The others measure 2 to 5 cells a side: seed 13 gives 3 by 5.
            if (seed % 500 == part)
                RandomGame(seed, 10, 12).Play();
            else
                RandomGame(seed, 2 + int(seed % 4), 2 + int(seed / 4 % 4)).Play();
        }
    };
    std::vector<std::future<void>> parts;
    // The futures must be kept until the end: the destructor of each waits for its thread, so the
    // parts run side by side and the test ends after all of them.
    for (unsigned part = 0; part < 8; ++part)
        parts.push_back(std::async(std::launch::async, play, part));
}

} // namespace
} // namespace game
