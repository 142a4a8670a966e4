#pragma once

#include "game/rules/Board.h"

namespace app
{

// Return all moves of a game that clears the board, or of one that gets stuck. They are found by random play,
// so on some boards the game ends the other way. Empty: the board has no move.
std::vector<game::Move> MovesToWin(const game::Board& board);
std::vector<game::Move> MovesToLose(const game::Board& board);

} // namespace app
