#pragma once

#include "game/rules/Board.h"

namespace levels
{

using namespace game;

// The pieces on a board, and the faces of its hidden tiles.
struct Position
{
    std::vector<Piece> pieces;
    std::vector<int> deck;
};

// A game::Move with cells instead of piece ids. The cells are those before the move.
struct Step
{
    Cell tile, partner;
    TileDirection direction = TileDirection::None;
    int distance = 0;
};

struct Level
{
    int width = 0, height = 0;
    Position start;
    std::vector<Step> solution;
};

Board BoardOf(int width, int height, const Position& position);
std::optional<MoveResult> Play(Board& board, const Step& step);

// How easy a level is: the share of `plays` simulated games that clear it, from 0 to 1. The simulated player
// removes a random pair in line of sight; only if there is none, it slides tiles or guesses a face hidden by
// a cloth. It tries `lookahead` such moves and makes the one that leaves the most moves.
float WinRate(const Level& level, int plays, int lookahead = 1);

} // namespace levels
