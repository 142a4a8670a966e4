#pragma once

#include "game/board/GameManager.h"
#include "game/board/Tile.h"
#include <map>

namespace game
{

// The tiles on the screen, each by the id of its piece.
class TileManager : public Component
{
public:
    Vec2 GridToUIPosition(Cell cell) const; // in this node
    Cell UIToGridPosition(Vec2 position) const;
    Ref<Tile> TileOf(int id) const; // none: it has gone

    void ShowBoard();  // exactly as the rules have it, at once
    void ShowUndone(); // the same, but tiles that come back do so the way they left
    Task Shuffle();    // the same tiles gather, mix, and part to where the rules want their faces

    Ref<Tile> Add(const Piece& piece);
    Ref<Tile> Dismiss(const Piece& piece); // it leaves from that cell, and is no longer one of them
    void ClearAllTiles();                  // also those that are leaving

    void ProcessAllTileSortOrder(); // lower rows lie over upper ones
    void GenerateLinkSprite();      // the cords round groups
    void SetAllTileFrozeActive(bool isFrozen);
    Task PlayAllTileShowAnimation(float pause); // after so many seconds; ends when the last one is there

    // Above the masks, and back.
    void LiftTiles(const std::vector<int>& ids);
    void ResumeAllTiles();

    // A pale cross over a tile's row and column.
    void ShowLine(Cell cell);
    void HideLine();

private:
    const Board& Pieces() const { return node.Get<GameManager>()->board; }
    std::vector<Ref<Tile>> ShowPieces(); // gives those that are new
    Task ComeBack(std::vector<Ref<Tile>> back);
    Vec2 PlaceOfLeaving(const Tile& tile) const;

    const Ref<Node> _tilesTop = node.Parent()->Child("tilesTop");
    const Ref<Node> _row = Child("line_row"), _column = Child("line_column");
    std::map<int, Ref<Tile>> _tiles;
    std::map<int, Cell> _left; // from where each has gone
    Task _comingBack;
};

} // namespace game
