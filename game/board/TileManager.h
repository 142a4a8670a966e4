#pragma once

#include "game/board/GameManager.h"
#include "game/board/Tile.h"
#include <map>

namespace game
{

// Creates, finds and arranges the tile nodes, one for each piece of the board.
class TileManager : public Component
{
public:
    Vec2 GridToUIPosition(Cell cell) const; // the cell's center, in local coordinates
    Cell UIToGridPosition(Vec2 position) const;
    Ref<Tile> TileOf(int id) const; // by piece id; null: it was removed

    void ShowBoard();                           // updates all tiles to the state of the board
    void ShowBoardAfterUndo();                  // the same after an undo: plays the removal in reverse
    Task PlayAllTileShowAnimation(float pause); // creates missing tiles, deals all in after `pause` seconds

    Ref<Tile> Add(const Piece& piece);
    Ref<Tile> DetachTile(const Piece& piece); // gives up the tile: the caller animates and destroys it
    void ClearAllTiles();                     // also those whose removal is still being animated

    void ProcessAllTileSortOrder(); // draw order: lower rows over upper ones
    void GenerateLinkSprite();      // the outlines around link groups
    void SetAllTileFrozeActive(bool isFrozen);

    void Refuse(const std::vector<const Piece*>& pieces) const; // shakes them, with a sound

    // Moves tiles above the masks that dim the board, and back.
    void LiftTiles(const std::vector<int>& ids);
    void ResumeAllTiles();

    // Highlights the row and the column of a cell.
    void ShowLine(Cell cell);
    void HideLine();

private:
    std::vector<Ref<Tile>> ShowPieces(); // returns the newly created tiles
    Task PlayUndo(std::vector<Ref<Tile>> restored);
    Vec2 RemovalPosition(const Tile& tile) const;
    float DropHeight() const;

    GameManager& Game() const { return *node.Get<GameManager>(); }

    const Ref<Node> _tilesTop = node.Parent()->Child("tilesTop");
    const Ref<Node> _row = Child("line_row"), _column = Child("line_column");
    std::map<int, Ref<Tile>> _tiles;
    std::map<int, Cell> _removalCells; // cells from which tiles were removed, by piece id
    Task _undoAnimation;
};

} // namespace game
