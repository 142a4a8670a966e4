#pragma once

#include "game/board/rules/Board.h"

namespace app
{

// All moves up to the end of a game, as good or as bad as can be found. None: no move is left.
std::vector<game::Move> MovesToWin(const game::Board& board);
std::vector<game::Move> MovesToLose(const game::Board& board);

} // namespace app
