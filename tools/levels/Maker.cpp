/*
 * Builds levels backwards together with their solutions, and rates levels by simulated play. Each
 * round puts a pair on two free cells in sight of each other, sometimes shifts one of the two back
 * so that a slide is needed, and accepts the result only if playing the step leads to the position
 * it had before. The accepted steps run from the last move to the first and are reversed at the
 * end. The rating plays random games from the start position, without using that solution.
 */
#include "tools/levels/Maker.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace levels
{

namespace
{

using enum TileDirection;

// For 6 x 8 cells, x is 5, 3, 1, 1, 3, 5 across the board, and y falls from 7 to 1 and rises again
// to 7. An unknown shape name gives the full board.
bool ShapeHas(const std::string& shape, Cell cell, int width, int height)
{
    // Distance from the center of the board, in half cells.
    int x = std::abs(2 * cell.x - width + 1), y = std::abs(2 * cell.y - height + 1);
    // On 6 x 8 cells the sum must stay below 10, which cuts three cells off each corner.
    if (shape == "corners")
        return x + y < width + height - 4;
    // On 6 x 8 cells the limit is 60: x = 5 with y = 3 gives 58 and is inside, with y = 5 it gives
    // 70 and is outside.
    if (shape == "diamond")
        return x * height + y * width <= width * height * 5 / 4;
    if (shape == "ring")
        return x > 2 || y > 2;
    if (shape == "halves")
        return y > 1;
    if (shape == "waist")
        return x <= y + 3;
    return true;
}

// Generates a Classic level in reverse, from the empty board: each step adds a pair and so finds an earlier
// position, from which one move leads to the current one. Board::Play verifies that.
class Maker
{
public:
    Maker(const Recipe& recipe, unsigned seed) : _recipe(recipe), _chance(seed) {}

    Level Run()
    {
        int pairs = 0;
        for (Cell cell : Cells())
            pairs += IsUsed(cell);
        // With an odd number of cells one stays empty. AddPair can also give up, so this is an
        // upper limit.
        pairs /= 2;
        _chance.discard(size_t(pairs * 2 / 3 - 1)); // so that the levels in assets/ are reproduced
        for (int i = 0; i < pairs; ++i)
            AddPair();
        std::ranges::reverse(_steps);
        return {_recipe.width, _recipe.height, _now, _steps};
    }

private:
    int Below(int end) { return int(_chance() % unsigned(end)); }
    bool Happens(float share) { return float(Below(1000)) < share * 1000; }

    std::vector<Cell> Cells() const
    {
        // The order of the cells decides which pair a random index means, so another order would
        // give other levels for the same seeds.
        std::vector<Cell> cells;
        for (int x = 0; x < _recipe.width; ++x)
            for (int y = 0; y < _recipe.height; ++y)
                cells.push_back({x, y});
        return cells;
    }

    bool IsUsed(Cell cell) const
    {
        return cell.x >= 0 && cell.x < _recipe.width && cell.y >= 0 && cell.y < _recipe.height &&
               ShapeHas(_recipe.shape, cell, _recipe.width, _recipe.height);
    }

    static const Piece* At(const Position& position, Cell cell)
    {
        auto found = std::ranges::find(position.pieces, cell, &Piece::cell);
        return found == position.pieces.end() ? nullptr : &*found;
    }
    bool IsFree(Cell cell) const { return IsUsed(cell) && !At(_now, cell); }

    // Pairs of empty cells in line of sight of each other.
    std::vector<std::pair<Cell, Cell>> PairsInSight() const
    {
        // Looks along the row and the column up to the first tile. Unused cells don't block the
        // view but aren't paired themselves. Each pair is listed from both ends, so either cell
        // can become the one that slides.
        std::vector<std::pair<Cell, Cell>> pairs;
        for (Cell from : Cells())
            for (TileDirection towards : {Left, Right, Up, Down})
                for (Cell cell = from + OffsetOf(towards); IsFree(from) && _board.Contains(cell);
                     cell += OffsetOf(towards))
                {
                    if (At(_now, cell))
                        break;
                    if (IsUsed(cell))
                        pairs.emplace_back(from, cell);
                }
        return pairs;
    }

    // Picks a random pair, preferring distant cells.
    std::pair<Cell, Cell> Pick(const std::vector<std::pair<Cell, Cell>>& pairs)
    {
        auto length = [](const auto& pair) {
            Cell way = pair.first - pair.second;
            return std::abs(way.x) + std::abs(way.y);
        };
        // Of two draws the longer pair wins. `pairs` must not be empty, as its size is a divisor
        // in Below.
        auto one = pairs[size_t(Below(int(pairs.size())))], other = pairs[size_t(Below(int(pairs.size())))];
        return length(one) > length(other) ? one : other;
    }

    // Makes `before` the current position if `step` leads from it to the present one. Otherwise, or if the
    // step has an unnecessary slide, returns false.
    bool GoBack(const Position& before, Step step)
    {
        Board board = BoardOf(_recipe.width, _recipe.height, before);
        // AddPushed doesn't check whether a shifted tile lands on another one. If the board
        // doesn't hold all the pieces, the position is refused here.
        if (board.Pieces().size() != before.pieces.size())
            return false;
        const Piece* partner = board.At(step.partner);
        auto direct = board.FindMatches(*board.At(step.tile));
        bool isNeedless = step.distance && std::ranges::find(direct, partner) != direct.end();
        // Play changes the board, and IsNow then compares the result with _now. Nothing is stored
        // until all checks have passed, so a failure leaves the level as it was.
        if (isNeedless || !Play(board, step) || !IsNow(board))
            return false;
        _now = before;
        _steps.push_back(step);
        return true;
    }

    bool IsNow(const Board& board) const
    {
        // Compares cells and faces in the order of Pieces(). The ids are left out because the two
        // boards are built from different lists.
        Board now = BoardOf(_recipe.width, _recipe.height, _now);
        return std::ranges::equal(board.Pieces(), now.Pieces(), [](const Piece* a, const Piece* b) {
            return a->cell == b->cell && a->face == b->face;
        });
    }

    void AddPair()
    {
        for (int attempt = 0; attempt < 30; ++attempt)
        {
            auto pairs = PairsInSight();
            if (pairs.empty())
                return;
            auto [cell, other] = Pick(pairs);
            int face = Below(_recipe.faces);
            Position before = _now;
            before.pieces.push_back({.cell = cell, .face = face});
            before.pieces.push_back({.cell = other, .face = face});
            // A failed slide leaves `before` unchanged, so the same pair is then tried without
            // one. Each attempt draws a new pair and face; after 30 of them the pair is left out.
            if (Happens(_recipe.slides) && AddPushed(before, cell, other))
                return;
            if (GoBack(before, {cell, other}))
                return;
        }
    }

    // Adds the pair so that it only matches after a slide, which also pushes the tiles ahead of it.
    bool AddPushed(const Position& met, Cell cell, Cell other)
    {
        for (int attempt = 0; attempt < 20; ++attempt)
        {
            auto towards = std::vector{Left, Right, Up, Down}[size_t(Below(4))];
            int distance = 1 + Below(4), run = 1 + Below(4);
            Position before = met;
            Cell ahead = cell;
            // `met` is the position after the slide, so the tiles are moved back. For a slide to
            // the right by 2, tiles at x = 3 and 4 with run = 2 return to x = 1 and 2, and the
            // step starts at x = 1. The run ends early at an empty cell.
            for (int i = 0; i < run && At(met, ahead); ++i, ahead += OffsetOf(towards))
                std::ranges::find(before.pieces, ahead, &Piece::cell)->cell =
                    ahead - OffsetOf(towards) * distance;
            bool isInside =
                std::ranges::all_of(before.pieces, [&](const Piece& piece) { return IsUsed(piece.cell); });
            Cell start = cell - OffsetOf(towards) * distance;
            // `other` may have been part of the run and have moved away, which would leave the
            // step without its partner.
            if (isInside && At(before, other) && GoBack(before, {start, other, towards, distance}))
                return true;
        }
        return false;
    }

    Recipe _recipe;
    std::mt19937 _chance;
    Position _now;
    std::vector<Step> _steps;
    // Holds no pieces and only tells whether a cell is on the board. It must be declared after
    // _recipe, from which it takes its size.
    Board _board{_recipe.width, _recipe.height};
};

} // namespace

Board BoardOf(int width, int height, const Position& position)
{
    Board board(width, height);
    for (const Piece& piece : position.pieces)
        board.Add(piece);
    board.SetLayeredDeck(position.deck);
    return board;
}

std::optional<Outcome> Play(Board& board, const Step& step)
{
    const Piece* tile = board.At(step.tile);
    const Piece* partner = board.At(step.partner);
    if (!tile || !partner)
        return {};
    return board.Play({tile->id, partner->id, step.direction, step.distance});
}

Level Make(const Recipe& recipe, unsigned seed)
{
    return Maker(recipe, seed).Run();
}

static bool IsCovered(const Board& board, int id)
{
    return board.Find(id)->type == TileType::Puzzle;
}

// Returns all pairs in sight, or the moves of Board::FindMoves if there are none. FindMoves alone lists only one
// match per tile, so it hides the wrong choices that a player can make.
static std::vector<Move> AllMoves(const Board& board)
{
    std::vector<Move> moves;
    for (const Piece* piece : board.Pieces())
        for (const Piece* match : board.FindMatches(*piece))
            if (piece->id < match->id)
                moves.push_back({piece->id, match->id});
    return moves.empty() ? board.FindMoves(1000) : moves;
}

float WinRate(const Level& level, int plays, int lookahead)
{
    std::mt19937 chance(1);
    int cleared = 0;
    for (int i = 0; i < plays; ++i)
    {
        Board board = BoardOf(level.width, level.height, level.start);
        for (auto moves = AllMoves(board); !moves.empty();)
        {
            // A pair with a covered tile costs 3 with a slide of 3, and 1 without a slide, so that
            // it isn't taken for a pair in sight.
            auto effort = [&](const Move& move) {
                bool isGuess = IsCovered(board, move.tile) || IsCovered(board, move.partner);
                return isGuess ? std::max(move.distance, 1) : move.distance;
            };
            auto inSight = size_t(std::ranges::count(moves, 0, effort));
            std::ranges::sort(moves, {}, effort);
            Board before = std::move(board);
            std::vector<Move> next;
            for (int thought = 0; thought < lookahead; ++thought)
            {
                Board after = before;
                after.Play(moves[chance() % (inSight ? inSight : moves.size())]);
                auto left = AllMoves(after);
                // The first attempt is kept in any case, so `lookahead` must be at least 1. On a
                // tie the earlier attempt stays.
                if (thought == 0 || left.size() > next.size())
                    board = std::move(after), next = std::move(left);
            }
            moves = std::move(next);
        }
        cleared += board.GetTileCount() == 0;
    }
    return float(cleared) / float(plays);
}

} // namespace levels
