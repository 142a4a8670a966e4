#pragma once

#include "game/board/rules/Board.h"

namespace app
{

// The next move of a player who knows the rules. None: no move is left.
std::optional<game::Move> MoveToWin(const game::Board& board);  // leaves as many moves as possible
std::optional<game::Move> MoveToLose(const game::Board& board); // as few

} // namespace app
