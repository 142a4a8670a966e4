/*
 * Plays thousands of small random boards to the end and compares Board with a slow search that
 * shares almost none of its code. RandomGame fills a board from a seed, then makes moves until
 * Board offers none, and checks undo, replay and saving after each. PlainSearch gets a copy of the
 * pieces and says whether a move is left, which must agree with Board's own answer. The seeds are
 * spread over eight threads, and a failure names its seed, with which the same game can be played
 * again.
 */
#include "board/rules/Drawing.h"
#include "game/board/rules/LinkGroup.h"
#include <algorithm>
#include <future>
#include <gtest/gtest.h>
#include <random>

namespace game
{
namespace
{

constexpr Cell allSides[] = {{0, -1}, {0, 1}, {-1, 0}, {1, 0}};

// Tries all moves by making them, with nothing but cells and tiles.
class PlainSearch
{
public:
    // Copies the pieces, since the search shifts them and the board must stay as it is.
    explicit PlainSearch(const Board& board) : _width(board.Width()), _height(board.Height())
    {
        for (const Piece* piece : board.Pieces())
            _tiles.push_back(*piece);
    }

    bool FindsAMove()
    {
        for (size_t i = 0; i < _tiles.size(); ++i)
        {
            // SeesATwin ignores moving tiles, so marks left from the pushes of the previous tile
            // would hide partners here.
            _moving.assign(_tiles.size(), false);
            if (CanMove(_tiles[i]) && (SeesATwin(i) || std::ranges::any_of(allSides, [&](Cell side) {
                                           return FindsAMove(i, side);
                                       })))
                return true;
        }
        return false;
    }

private:
    // A locked tile can't be pushed but can still be the partner of another one, so SeesATwin
    // excludes only obstacles.
    static bool CanMove(const Piece& tile)
    {
        return tile.type != TileType::Obstacle && tile.type != TileType::Lock;
    }

    int At(Cell cell) const
    {
        for (size_t i = 0; i < _tiles.size(); ++i)
            if (_tiles[i].cell == cell)
                return int(i);
        return -1;
    }
    bool IsOutside(Cell cell) const
    {
        return cell.x < 0 || cell.y < 0 || cell.x >= _width || cell.y >= _height;
    }

    // Pushes the tile one cell at a time and looks for a twin after each step, because a match may
    // exist only halfway. The loop ends at the latest when the pushed tile reaches the edge. The
    // tiles are put back afterwards, but not the marks in _moving.
    bool FindsAMove(size_t pushed, Cell side)
    {
        std::vector<Piece> before = _tiles;
        _moving.assign(_tiles.size(), false);
        SetMoving(pushed, side);
        bool isFound = false;
        while (!isFound && CanStep(side))
        {
            for (size_t i = 0; i < _tiles.size(); ++i)
                if (_moving[i])
                    _tiles[i].cell += side;
            isFound = SeesATwin(pushed);
        }
        _tiles = before;
        return isFound;
    }

    // Marks what moves along: the touching tiles ahead and the rest of a link group, each of which
    // pushes its own neighbors. This happens once, before the first step. In the row A B _ C,
    // pushing A to the right marks A and B. They move one cell and then stop at C, which isn't
    // marked.
    void SetMoving(size_t tile, Cell side)
    {
        if (_moving[tile])
            return;
        // Marked before the recursion, or two tiles of a link group would call each other forever.
        _moving[tile] = true;
        int next = At(_tiles[tile].cell + side);
        if (next >= 0 && CanMove(_tiles[size_t(next)]))
            SetMoving(size_t(next), side);
        for (size_t i = 0; i < _tiles.size(); ++i)
            if (_tiles[tile].type == TileType::Link && _tiles[i].type == TileType::Link &&
                LinkGroup::Of(_tiles[i]) == LinkGroup::Of(_tiles[tile]))
                SetMoving(i, side);
    }

    // All marked tiles move together, so a single one that is blocked stops the whole push.
    bool CanStep(Cell side) const
    {
        for (size_t i = 0; i < _tiles.size(); ++i)
        {
            int next = At(_tiles[i].cell + side);
            if (_moving[i] && (IsOutside(_tiles[i].cell + side) || (next >= 0 && !_moving[size_t(next)])))
                return false;
        }
        return true;
    }

    bool SeesATwin(size_t tile) const
    {
        return std::ranges::any_of(allSides, [&](Cell side) {
            Cell cell = _tiles[tile].cell + side;
            // Ends at the first tile or outside the board, where At finds nothing and returns -1.
            while (!IsOutside(cell) && At(cell) < 0)
                cell += side;
            int seen = At(cell);
            return seen >= 0 && !_moving[size_t(seen)] && _tiles[size_t(seen)].face == _tiles[tile].face &&
                   _tiles[size_t(seen)].type != TileType::Obstacle;
        });
    }

    int _width, _height;
    std::vector<Piece> _tiles;
    // Has the same indices as _tiles.
    std::vector<bool> _moving;
};

// Plays without a thought, and looks at everything that must hold after each move.
class RandomGame
{
public:
    RandomGame(unsigned seed, int width, int height) : _chance(seed), _board(width, height)
    {
        // The repetitions are weights: of 13 entries, six are normal and two are links. Below(13)
        // has to follow the length of this list.
        constexpr TileType kinds[] = {
            TileType::Normal, TileType::Normal,    TileType::Normal, TileType::Normal, TileType::Normal,
            TileType::Normal, TileType::Obstacle,  TileType::Puzzle, TileType::Lock,   TileType::Link,
            TileType::Link,   TileType::MagicMove, TileType::Layered};
        // A board of 10 by 12 has 20 faces, one of 2 by 2 still has two. Between 50 and 99 percent
        // of the cells are filled.
        int faces = std::max(2, width * height / 6), filled = 50 + Below(50);
        std::vector<int> deck;
        for (int place = 0; place < width * height; ++place)
            if (Below(100) < filled)
            {
                Piece piece{
                    .cell = {place / height, place % height}, .face = Below(faces), .type = kinds[Below(13)]};
                if (piece.type != TileType::Normal)
                    piece.param = 1 + Below(4);
                // A layered piece with param 3 puts three faces into the deck.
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
            auto outcome = _board.Play(*move);
            ASSERT_TRUE(outcome) << Drawing(before);
            const Board after = _board;
            _board.Undo(outcome->undo);
            ASSERT_TRUE(_board == before) << Drawing(before) << "\n"
                                          << Drawing(after) << "\n"
                                          << Drawing(_board);
            // The move is made again after the undo, so it must also lead to the same board twice.
            // Only then does the first undo record fit the board.
            _board.Play(*move);
            ASSERT_TRUE(_board == after) << Drawing(before);
            records.push_back(outcome->undo);

            Board restored(_board.Width(), _board.Height());
            // An empty board is not restored, and the comparison below is skipped for it.
            if (_board.GetTileCount())
                ASSERT_EQ(restored.Restore(_board.Save()), "") << Drawing(_board);
            ASSERT_TRUE(!_board.GetTileCount() || restored == _board) << Drawing(_board);
            ASSERT_EQ(_board.CheckLeftCount() > 0, PlainSearch(_board).FindsAMove()) << Drawing(_board);
        }
        ASSERT_FALSE(PlainSearch(_board).FindsAMove()) << Drawing(_board);
        // Takes the moves back from the last to the first, as each record belongs to the board
        // right after its move.
        for (; !records.empty(); records.pop_back())
            _board.Undo(records.back());
        ASSERT_TRUE(_board == start) << Drawing(start);
    }

private:
    int Below(int end) { return int(_chance() % unsigned(end)); }

    // Now a hint, now whatever a push makes possible.
    std::optional<Move> AnyMove()
    {
        auto pieces = _board.Pieces();
        // Starts at a random piece and goes around once. Nothing is returned only after FindMove
        // has failed for each piece, which is why Play may then expect that no move is left.
        for (size_t i = 0, first = _chance(); i < pieces.size(); ++i)
        {
            const Piece& piece = *pieces[(first + i) % pieces.size()];
            Slide slide = _board.Push(piece, TileDirection(1 + Below(4)));
            // The longest distance comes first. With a reach of 0 only the hint remains.
            for (int distance = slide.reach; distance > 0; --distance)
                if (auto partners = _board.PartnersAfter(slide, distance); !partners.empty())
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
        // A failed ASSERT only leaves Play, so the loop has to ask for failures itself. In steps
        // of 8, the eight parts cover each seed once.
        for (unsigned seed = part; seed < 10'000 && !testing::Test::HasFatalFailure(); seed += 8)
        {
            SCOPED_TRACE(seed);
            // True for every 25th seed of a part, such as 3, 203 and 403 in part 3. The other
            // boards measure 2 to 6 cells each way: seed 8 gives 5 by 3.
            bool isLarge = seed % 100 == part;
            RandomGame(seed, isLarge ? 10 : 2 + int(seed % 5), isLarge ? 12 : 2 + int(seed / 5 % 5)).Play();
        }
    };
    // The destructors of these futures wait for their threads, so the test can't end before the
    // games do.
    std::vector<std::future<void>> parts;
    for (unsigned part = 0; part < 8; ++part)
        parts.push_back(std::async(std::launch::async, play, part));
}

} // namespace
} // namespace game
