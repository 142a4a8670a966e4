#include "app/Boards.h"

#include "game/flow/GuideLogic.h"
#include <algorithm>
#include <random>

namespace app
{

using namespace game;

static std::vector<Move> MovesOn(const Board& board)
{
    std::vector<Move> moves = board.FindMoves(board.GetTileCount());
    std::erase_if(moves, [&](const Move& move) {
        return !GuideLogic::Instance().CheckCanMove(board.Find(move.tile)); // the tutorial wants another one
    });
    return moves;
}

// Takes pairs in sight first, and pushes only when there are none, without a thought.
static bool IsClearedAfter(Board board, const Move& first, std::mt19937& chance)
{
    board.Play(first);
    for (std::vector<Move> moves = MovesOn(board); !moves.empty(); moves = MovesOn(board))
    {
        auto pushed = std::ranges::partition(moves, [](const Move& move) { return move.distance == 0; });
        size_t inSight = moves.size() - pushed.size();
        board.Play(moves[chance() % (inSight ? inSight : moves.size())]);
    }
    return board.GetTileCount() == 0;
}

// One from which such a player has come to this end.
static std::optional<Move> MoveTo(bool isCleared, const Board& board)
{
    std::vector<Move> moves = MovesOn(board);
    if (moves.empty())
        return {};
    std::mt19937 chance(1);
    for (int attempt = 0; attempt < 200; ++attempt)
        if (const Move& move = moves[chance() % moves.size()];
            IsClearedAfter(board, move, chance) == isCleared)
            return move;
    return moves[0];
}

std::optional<Move> MoveToWin(const Board& board)
{
    return MoveTo(true, board);
}

std::optional<Move> MoveToLose(const Board& board)
{
    return MoveTo(false, board);
}

} // namespace app
