#pragma once

namespace game
{

// Level files and saved boards contain these numbers, so new types go to the end. README.md lists the other
// steps to add one.
enum class TileType { Normal, Obstacle, Puzzle, Lock, Link, MagicMove, Layered };

// False for a type from a level or a saved board that this version doesn't have.
constexpr bool IsKnown(TileType type)
{
    return type >= TileType::Normal && type <= TileType::Layered;
}

// What tiles of a type can do, see FuncOf.
struct TileFunc
{
    bool canSelect = true;       // reacts to touches
    bool canMove = true;         // can slide, be pushed, and start a match
    bool canEliminate = true;    // can be removed; the stage is cleared when no such tile is left
    bool blocksMatching = false; // never matches another tile
    bool canHighLight = true;    // is highlighted with the tiles of its face; hints highlight any tile
    bool canMagicMove = false;   // makes all tiles slide when it is removed, except as Move::partner
    bool canClickShake = false;  // shakes when pressed, because it can't slide
    float playDelayTime = 0;     // seconds of its unlock effect, before it is removed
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
