#pragma once

#include "game/board/rules/Board.h"
#include <random>

namespace levels
{

using namespace game;

// What a Classic level is made of.
struct Recipe
{
    int width = 6, height = 8;
    std::string shape = "full"; // which cells are used, see ShapeHas
    int faces = 8;
    float slides = 0.2f; // share of the pairs that are pushed apart
};

struct Position
{
    std::vector<Piece> pieces;
    std::vector<int> deck;
};

// A move by the places at that time.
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
std::optional<Outcome> Play(Board& board, const Step& step);

Level Make(const Recipe& recipe, unsigned seed);

// The share of plays that clear the level. The player takes any pair in sight, and only when there is none
// pushes or guesses what a cloth hides; or has more thoughts: compares so many of these moves, and makes the
// one that leaves most of them.
float Kindness(const Level& level, int plays, int thoughts = 1);

} // namespace levels
