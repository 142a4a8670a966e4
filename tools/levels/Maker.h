#pragma once

#include "game/board/rules/Board.h"
#include <random>

namespace levels
{

using namespace game;

// What a level is made of.
struct Recipe
{
    int width = 6, height = 8;
    std::string shape = "full"; // which cells are used, see ShapeHas
    int faces = 8;
    float fill = 0.9f;   // of these cells, as far as it goes
    float slides = 0.2f; // share of the pairs that are pushed apart
    int obstacles = 0, puzzles = 0, locks = 0, links = 0, magic = 0,
        layers = 0; // links: groups; others: pairs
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

// None when this seed leads into a corner.
std::optional<Level> Make(const Recipe& recipe, unsigned seed);

// The share of plays without much thought that clear the level: any pair in sight, and a push only when there is
// none.
float Kindness(const Level& level, int plays);

} // namespace levels
