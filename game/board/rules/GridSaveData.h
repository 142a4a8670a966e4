#pragma once

#include "game/board/rules/Piece.h"
#include <optional>
#include <string>
#include <vector>

namespace game
{

constexpr int InitialNormalTileId = 1, InitialSpecialTileId = 100001;

// A board as it is saved.
struct GridSaveData
{
    int gridWidth = 0, gridHeight = 0;
    std::vector<Piece> tiles;     // column by column, from the top
    std::vector<int> layeredDeck; // the faces that the stacks will show, the next one first
    int currentNormalTileId = InitialNormalTileId;
    int currentSpecialTileId = InitialSpecialTileId;
    std::string saveTime; // for people who read the file

    void Fields(auto& field)
    {
        field("gridWidth", gridWidth), field("gridHeight", gridHeight), field("tiles", tiles);
        field("layeredDeck", layeredDeck), field("currentNormalTileId", currentNormalTileId);
        field("currentSpecialTileId", currentSpecialTileId), field("saveTime", saveTime);
    }
};

// What a move has changed, as it was before.
struct UndoRecord
{
    std::vector<Piece> tilesToRestore;
    int normalTileId = -1, specialTileId = -1; // tiles from these on came with the move
    std::optional<std::vector<int>> layeredDeck;
    int undoScore = 0;
    std::vector<int> linkGroups; // that the move has made out of broken ones

    void Fields(auto& field)
    {
        field("tilesToRestore", tilesToRestore), field("normalTileId", normalTileId);
        field("specialTileId", specialTileId), field("layeredDeck", layeredDeck);
        field("undoScore", undoScore), field("linkGroups", linkGroups);
    }
};

} // namespace game
