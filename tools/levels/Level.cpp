/*
 * Sets up boards from positions, replays steps given by cells, and estimates with simulated games
 * how often a level is cleared. Each game begins at the level's start position and ignores the
 * stored solution. The random numbers begin with a fixed seed, so calls with the same arguments
 * give the same rate.
 */
#include "tools/levels/Level.h"

#include <algorithm>
#include <random>

namespace levels
{

Board BoardOf(int width, int height, const Position& position)
{
    Board board(width, height);
    for (const Piece& piece : position.pieces)
        board.Add(piece);
    board.SetLayeredDeck(position.deck);
    return board;
}

// Translates cells into the piece ids that the board works with. The result is also nullopt if one
// of the cells is empty.
std::optional<MoveResult> Play(Board& board, const Step& step)
{
    const Piece* tile = board.At(step.tile);
    const Piece* partner = board.At(step.partner);
    if (!tile || !partner)
        return {};
    return board.Play({tile->id, partner->id, step.direction, step.distance});
}

static bool IsCovered(const Board& board, int id)
{
    return board.Find(id)->type == TileType::Puzzle;
}

// Returns all pairs in sight, or the moves of Board::FindMoves if there are none. FindMoves alone lists only
// one match per tile, so it hides the wrong choices that a player can make.
static std::vector<Move> AllMoves(const Board& board)
{
    // A pair is found from both of its tiles; comparing the ids keeps one of the two.
    std::vector<Move> moves;
    for (const Piece* piece : board.Pieces())
        for (const Piece* match : board.FindMatches(*piece))
            if (piece->id < match->id)
                moves.push_back({piece->id, match->id});
    return moves.empty() ? board.FindMoves(1000) : moves;
}

float WinRate(const Level& level, int plays, int lookahead)
{
    std::mt19937 random(1);
    int cleared = 0;
    for (int i = 0; i < plays; ++i)
    {
        Board board = BoardOf(level.width, level.height, level.start);
        for (auto moves = AllMoves(board); !moves.empty();)
        {
            // A slide costs its distance and a pair in sight 0. A covered tile raises this to at
            // least 1, which makes it a guess.
            auto effort = [&](const Move& move) {
                bool isGuess = IsCovered(board, move.tile) || IsCovered(board, move.partner);
                return isGuess ? std::max(move.distance, 1) : move.distance;
            };
            auto inSight = size_t(std::ranges::count(moves, 0, effort));
            std::ranges::sort(moves, {}, effort);
            // Counting and sorting come first because `effort` reads `board`. If 3 of 8 moves have
            // effort 0, they are now in front and only these 3 are drawn.
            Board before = std::move(board);
            std::vector<Move> next;
            for (int attempt = 0; attempt < lookahead; ++attempt)
            {
                Board after = before;
                after.Play(moves[random() % (inSight ? inSight : moves.size())]);
                auto left = AllMoves(after);
                if (attempt == 0 || left.size() > next.size())
                    board = std::move(after), next = std::move(left);
            }
            moves = std::move(next);
        }
        cleared += board.GetTileCount() == 0;
    }
    return float(cleared) / float(plays);
}

} // namespace levels
