#include "app/Boards.h"

#include "game/flow/GuideLogic.h"
#include <algorithm>

namespace app
{

using namespace game;

static int LeftAfter(Board board, const Move& move)
{
    constexpr int Won = 1000;
    board.Play(move);
    return board.GetTileCount() ? board.CheckLeftCount() : Won;
}

static std::optional<Move> Best(const Board& board, int sign)
{
    std::vector<Move> moves = board.FindMoves(board.GetTileCount());
    std::erase_if(moves, [&](const Move& move) {
        return !GuideLogic::Instance().CheckCanMove(board.Find(move.tile)); // the tutorial wants another one
    });
    auto worth = [&](const Move& move) { return sign * LeftAfter(board, move); };
    return moves.empty() ? std::nullopt : std::optional(*std::ranges::max_element(moves, {}, worth));
}

std::optional<Move> MoveToWin(const Board& board)
{
    return Best(board, 1);
}

std::optional<Move> MoveToLose(const Board& board)
{
    return Best(board, -1);
}

} // namespace app
