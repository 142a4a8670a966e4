#pragma once

namespace game
{

enum class TileType { Normal, Obstacle, Puzzle, Lock, Link, MagicMove, Layered };

// What the tiles of a kind can do, and have done to them.
struct TileFunc
{
    bool canSelect = true;       // answers to presses
    bool canMove = true;         // slides, and looks for a twin
    bool canEliminate = true;    // leaves with a twin; the stage is cleared when none of these is left
    bool blocksMatching = false; // no tile's twin
    bool canHighLight = true;    // may show which tiles are its twins
    bool canMagicMove = false;   // carries the board along when it leaves
    bool canClickShake = false;  // shakes instead of sliding
    float playDelayTime = 0;     // seconds that it takes to come free before it leaves
};

constexpr TileFunc FuncOf(TileType type)
{
    switch (type)
    {
    case TileType::Obstacle:
        return {.canSelect = false, .canMove = false, .canEliminate = false, .blocksMatching = true};
    case TileType::Puzzle:
        return {.canHighLight = false, .playDelayTime = 0.75f};
    case TileType::Lock:
        return {.canMove = false, .canClickShake = true, .playDelayTime = 0.35f};
    case TileType::MagicMove:
        return {.canMagicMove = true};
    default:
        return {};
    }
}

} // namespace game
