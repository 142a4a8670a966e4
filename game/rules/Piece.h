#pragma once

#include "game/rules/Cell.h"
#include "game/rules/TileFunc.h"

namespace game
{

// One tile of a board as plain data, for the rules (Board) and for saving. The component Tile displays it.
struct Piece
{
    int id = 0; // unique on its board; 0: not assigned yet
    Cell cell;
    int face = 0; // index of the picture; tiles with the same face match
    TileType type = TileType::Normal;

    // Parameters of the type. MagicMove: `param` is the TileDirection in which its removal makes all tiles
    // slide. Layered: `param` is the number of tiles hidden below. Link: see LinkGroup.h.
    long long param = 0;
    int eParam = 0;

    friend bool operator==(const Piece&, const Piece&) = default;

    // In save files, "tileType" is the face; the type is "type".
    void Fields(auto& field)
    {
        field("id", id), field("gridX", cell.x), field("gridY", cell.y);
        field("tileType", face), field("type", type), field("param", param), field("eParam", eParam);
    }
};

} // namespace game
