#pragma once

#include "game/board/rules/Cell.h"
#include "game/board/rules/TileFunc.h"

namespace game
{

// A tile as the rules know it, and as it is saved.
struct Piece
{
    int id = 0; // one of its own on the board; 0: none yet
    Cell cell;
    int face = 0; // twins have the same
    TileType type = TileType::Normal;

    // More about its kind. MagicMove: the direction in which it carries the board; 0: none. Layered: how many
    // tiles lie below it. Link: its groups, see LinkGroup.h, together with eParam.
    long long param = 0;
    int eParam = 0;

    friend bool operator==(const Piece&, const Piece&) = default;

    // "tileType" has always meant the face.
    void Fields(auto& field)
    {
        field("id", id), field("gridX", cell.x), field("gridY", cell.y);
        field("tileType", face), field("type", type), field("param", param), field("eParam", eParam);
    }
};

} // namespace game
