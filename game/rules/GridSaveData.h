#pragma once

#include "game/rules/Piece.h"
#include <optional>
#include <string>
#include <vector>

namespace game
{

constexpr int InitialNormalTileId = 1, InitialSpecialTileId = 100001;

// The serialized state of a Board.
struct GridSaveData
{
    int gridWidth = 0, gridHeight = 0;
    std::vector<Piece> tiles;     // column by column, top to bottom
    std::vector<int> layeredDeck; // faces of the tiles hidden below Layered ones, in reveal order
    int currentNormalTileId = InitialNormalTileId;
    int currentSpecialTileId = InitialSpecialTileId;
    std::string saveTime; // local time, only for logs

    void Fields(auto& field)
    {
        field("gridWidth", gridWidth), field("gridHeight", gridHeight), field("tiles", tiles);
        field("layeredDeck", layeredDeck), field("currentNormalTileId", currentNormalTileId);
        field("currentSpecialTileId", currentSpecialTileId), field("saveTime", saveTime);
    }
};

// What Board::Undo needs to take back one move. InGameData::UndoHistory has the records of the stage, and
// GameLogic::UseUndo undoes the last one.
struct UndoRecord
{
    std::vector<Piece> tilesToRestore;         // removed or changed pieces, in their old state
    int normalTileId = -1, specialTileId = -1; // pieces from these ids on were created by the move
    std::optional<std::vector<int>> layeredDeck;
    int undoScore = 0;           // points to subtract
    std::vector<int> linkGroups; // created when the move split a group

    void Fields(auto& field)
    {
        field("tilesToRestore", tilesToRestore), field("normalTileId", normalTileId);
        field("specialTileId", specialTileId), field("layeredDeck", layeredDeck);
        field("undoScore", undoScore), field("linkGroups", linkGroups);
    }
};

} // namespace game
