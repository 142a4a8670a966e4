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

static int LeftAfter(Board board, const Move& move)
{
    constexpr int Won = 1000;
    board.Play(move);
    return board.GetTileCount() ? board.CheckLeftCount() : Won;
}

std::optional<Move> MoveToWin(const Board& board)
{
    std::vector<Move> moves = MovesOn(board);
    auto left = [&](const Move& move) { return LeftAfter(board, move); };
    return moves.empty() ? std::nullopt : std::optional(*std::ranges::max_element(moves, {}, left));
}

// Whether playing on without a thought leads into a corner.
static bool IsLostAfter(Board board, const Move& move, std::mt19937& chance)
{
    board.Play(move);
    std::vector<Move> moves = MovesOn(board);
    for (; !moves.empty(); moves = MovesOn(board))
        board.Play(moves[chance() % moves.size()]);
    return board.GetTileCount() > 0;
}

std::optional<Move> MoveToLose(const Board& board)
{
    std::vector<Move> moves = MovesOn(board);
    if (moves.empty())
        return {};
    std::mt19937 chance(1);
    for (int attempt = 0; attempt < 100; ++attempt)
        if (const Move& move = moves[chance() % moves.size()]; IsLostAfter(board, move, chance))
            return move;
    return moves[0];
}

} // namespace app
