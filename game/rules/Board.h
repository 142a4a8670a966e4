#pragma once

#include "game/rules/GridSaveData.h"

namespace game
{

// A move of the player: slides a tile by `distance` cells (0: not at all), then removes it together with a
// matching tile in its line of sight.
struct Move
{
    int tile = 0, partner = 0; // piece ids
    TileDirection direction = TileDirection::None;
    int distance = 0;

    friend bool operator==(const Move&, const Move&) = default;
};

// All pieces that move when one is pushed: that piece, those in its way, and the link groups of any of them.
struct Slide
{
    std::vector<const Piece*> pieces; // the pushed one first; empty: they can't move
    TileDirection direction = TileDirection::None;
    int maxDistance = 0;       // how far they can slide, in cells
    std::vector<char> isMoved; // by Board::IndexOf(cell)
};

// The result of a move.
struct MoveResult
{
    struct Step
    {
        int id = 0;
        Cell from, to;
    };

    Piece tile, partner;          // in the cells from which they were removed
    int length = 0;               // cells from the tile's original position to its partner; also the score
    std::vector<Piece> uncovered; // hidden tiles revealed by the removal
    std::vector<Step> magicSteps; // made afterwards, if `tile` was a MagicMove tile
    UndoRecord undo;
};

// The result of using the hammer on a tile.
struct HammerResult
{
    std::vector<Piece> removed;   // [0] is the one that was hit
    std::vector<Piece> reduced;   // Layered pieces that lost hidden tiles, in their old state
    std::vector<Piece> lowered;   // the same pieces in their new state
    std::vector<Piece> uncovered; // hidden tiles revealed by the removal
    std::vector<MoveResult::Step> magicSteps;
};

// The state and the rules of one board, without any UI. MoveSearch.cpp decides which tiles match, how they
// slide and which moves are possible; Moves.cpp plays and undoes moves. Every change of the board invalidates
// the pointers to its pieces.
class Board
{
public:
    Board() = default;
    Board(int width, int height);

    // ---- State
    int Width() const { return _width; }
    int Height() const { return _height; }
    bool Contains(Cell cell) const;
    const Piece* At(Cell cell) const; // nullptr: empty cell or outside the board
    const Piece* Find(int id) const;
    std::vector<const Piece*> Pieces() const; // column by column, top to bottom
    int GetTileCount() const;                 // removable tiles only; 0: the stage is cleared
    bool HasUnpairedTile() const;             // one is left over when all pairs have been removed
    const std::vector<int>& LayeredDeck() const { return _deck; } // see GridSaveData

    // ---- Setup and saving
    bool Add(Piece piece); // assigns an id if it is 0; false: invalid piece, or the cell is taken
    void SetLayeredDeck(std::vector<int> deck) { _deck = std::move(deck); }

    GridSaveData Save() const;
    // Replaces all pieces. Returns the error message, empty on success. Invalid data changes nothing.
    std::string Restore(const GridSaveData& data);

    // ---- Matching and sliding
    // Matching tiles in line of sight (same row or column, nothing between): left, right, below, above.
    std::vector<const Piece*> FindMatches(const Piece& piece) const;
    Slide FindSlide(const Piece& piece, TileDirection towards) const; // if this piece is pushed
    std::vector<const Piece*> FindMatchesAfter(const Slide& slide, int distance) const; // of the pushed piece

    // ---- Possible moves
    std::optional<Move> FindMove(const Piece& piece) const; // without a slide if possible
    std::vector<Move> FindMoves(int atMost) const;          // one per piece, each pair once
    int CheckLeftCount() const;                             // tiles with a possible move; 0: game over

    // ---- Actions. Play returns nullopt and changes nothing if the move is illegal.
    std::optional<MoveResult> Play(const Move& move);
    void Undo(const UndoRecord& record); // records must be undone newest first

    std::vector<const Piece*> HammerTargets(const Piece& piece) const; // all that the hammer removes
    HammerResult Hammer(int id);
    std::vector<int> FindRescues() const; // ids of the tiles to hammer so that the game can go on

    // Redistributes the faces at random, with at least `pairs` matching pairs in line of sight. If that is
    // not possible, `error` says why, and the board is unchanged.
    struct ShuffleResult
    {
        int pairs = 0;
        std::string error;
    };
    ShuffleResult Shuffle();

private:
    int IndexOf(Cell cell) const { return cell.x * _height + cell.y; }
    Piece& PieceAt(Cell cell) { return _cells[IndexOf(cell)]; }
    int NextId(TileType type);

    bool CanShift(Cell cell, Cell step) const;
    template <class GetPiece>
    std::vector<const Piece*> MatchesInSight(const Piece& piece, Cell from, GetPiece getPiece) const;

    // These record their changes in _undo.
    void RecordForUndo(const Piece& piece);
    void Relocate(const std::vector<const Piece*>& pieces, Cell by);
    void Remove(Cell cell);
    void Uncover(const Piece& removed, std::vector<Piece>& uncovered);
    std::vector<std::vector<const Piece*>> PartsOf(int linkGroup) const;
    void SplitLinkGroup(int group);
    std::vector<MoveResult::Step> SlideAll(TileDirection towards);

    std::vector<Piece> ReduceStacks(const std::vector<const Piece*>& hammered, int face);

    int _width = 0, _height = 0;
    std::vector<Piece> _cells; // by IndexOf(cell); id 0: empty cell
    std::vector<int> _deck;
    int _nextNormalId = InitialNormalTileId, _nextSpecialId = InitialSpecialTileId;
    UndoRecord _undo; // undo record of the move in progress
};

} // namespace game
