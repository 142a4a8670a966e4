#pragma once

#include "game/rules/Board.h"

// Boards as text, row by row with a / between them: "a . b / # a ."
// A letter is a face, "." an empty cell and "#" an obstacle. What is special about a tile follows its face:
// a? Puzzle, a! Lock, a7 Link of group 7, a< a> a^ av MagicMove, a+ a++ Layered with so many tiles below it.
namespace game
{

Board MakeBoard(const std::string& text, const std::string& deck = {}); // deck: the hidden faces
std::string TextOf(const Board& board);

// The board with the slide's pieces moved by `distance` cells.
std::string TextOf(const Board& board, const Slide& slide, int distance);

bool operator==(const Board& a, const Board& b); // compares everything that is saved

} // namespace game
