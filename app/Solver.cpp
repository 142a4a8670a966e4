#include "app/Solver.h"

#include "game/flow/GuideLogic.h"
#include <algorithm>
#include <random>

namespace app
{

using namespace game;

// Only the tutorial forbids moves.
static std::vector<Move> AllowedMoves(const Board& board)
{
    std::vector<Move> moves = board.FindMoves(board.GetTileCount());
    std::erase_if(
        moves, [&](const Move& move) { return !GuideLogic::Instance().CheckCanMove(board.Find(move.tile)); });
    return moves;
}

// Plays random moves until none is left. Prefers moves that take a pair without pushing other tiles.
static std::vector<Move> PlayRandomly(Board& board, std::mt19937& random)
{
    std::vector<Move> played;
    for (std::vector<Move> moves = AllowedMoves(board); !moves.empty(); moves = AllowedMoves(board))
    {
        auto pushed = std::ranges::partition(moves, [](const Move& move) { return move.distance == 0; });
        size_t inSight = moves.size() - pushed.size(); // number of moves that push nothing
        played.push_back(moves[random() % (inSight ? inSight : moves.size())]);
        board.Play(played.back());
    }
    return played;
}

// Plays random games until one ends as asked, at most 100. If none does, returns the moves of the last one.
static std::vector<Move> MovesTo(bool isCleared, const Board& start)
{
    std::mt19937 random(1);
    std::vector<Move> moves;
    for (int attempt = 0; attempt < 100; ++attempt)
    {
        Board board = start;
        moves = PlayRandomly(board, random);
        if ((board.GetTileCount() == 0) == isCleared)
            break;
    }
    return moves;
}

std::vector<Move> MovesToWin(const Board& board)
{
    return MovesTo(true, board);
}

std::vector<Move> MovesToLose(const Board& board)
{
    return MovesTo(false, board);
}

} // namespace app
