#pragma once

#include "game/board/rules/GridSaveData.h"

namespace game
{

// The player slides a tile, or not, and takes it away with a twin that it then sees.
struct Move
{
    int tile = 0, partner = 0; // their ids
    TileDirection direction = TileDirection::None;
    int distance = 0;

    friend bool operator==(const Move&, const Move&) = default;
};

// The pieces that move when one is pushed: itself, those in its way, and all that are tied to one of them.
struct Slide
{
    std::vector<const Piece*> pieces; // the pushed one first; none when they can't move
    TileDirection direction = TileDirection::None;
    int reach = 0;             // how many cells they can go
    std::vector<char> isMoved; // by place on the board
};

// The result of a move.
struct Outcome
{
    struct Step
    {
        int id = 0;
        Cell from, to;
    };

    Piece tile, partner;          // as they met
    int length = 0;               // of the way from where the tile had stood to its partner
    std::vector<Piece> uncovered; // the pieces below them that came to light
    std::vector<Step> carried;    // by the tile's magic, after all of that
    UndoRecord undo;
};

// The result of a strike with the hammer.
struct HammerOutcome
{
    std::vector<Piece> gone;      // the one that was hit first
    std::vector<Piece> reduced;   // stacks that lost hidden tiles of that face, as they were
    std::vector<Piece> uncovered; // pieces that came to light, and the reduced ones as they are now
    std::vector<Outcome::Step> carried;
};

// One board in play, as the rules see it. It answers everything that can be asked about a move; the screen only
// shows it. Pointers to pieces are good up to the next change.
class Board
{
public:
    Board() = default;
    Board(int width, int height);

    // ---- What stands where
    int Width() const { return _width; }
    int Height() const { return _height; }
    bool Contains(Cell cell) const;
    const Piece* At(Cell cell) const; // none: empty or outside
    const Piece* Find(int id) const;
    std::vector<const Piece*> Pieces() const; // column by column, from the top
    int GetTileCount() const;                 // of those that can be taken away; 0: the stage is cleared
    const std::vector<int>& LayeredDeck() const { return _deck; }

    // ---- Filling it
    bool Add(Piece piece); // which gets an id; false: no empty cell there
    void SetLayeredDeck(std::vector<int> deck) { _deck = std::move(deck); }

    GridSaveData Save() const;
    // Replaces this board; gives an empty text. Wrong data changes nothing, and the text says why.
    std::string Restore(const GridSaveData& data);

    // ---- The rules
    // Twins in free sight of it, in the order in which a choice is offered: left, right, below, above.
    std::vector<const Piece*> PartnersOf(const Piece& piece) const;
    Slide Push(const Piece& piece, TileDirection towards) const;
    std::vector<const Piece*> PartnersAfter(const Slide& slide, int distance) const; // of the pushed one

    // ---- What the player could do
    std::optional<Move> FindMove(const Piece& piece) const; // the nearest at hand
    std::vector<Move> FindMoves(int atMost) const;          // each pair once
    int CheckLeftCount() const;                             // tiles that have a move; 0: the game is over

    // ---- What the player does. None: the rules don't allow it, and nothing has changed.
    std::optional<Outcome> Play(const Move& move);
    void Undo(const UndoRecord& record); // of the latest move that is not undone

    std::vector<const Piece*> HammeredWith(const Piece& piece) const; // all that leave with it
    HammerOutcome Hammer(int id);

    // New faces for all, among them this many pairs in free sight. Otherwise why not.
    struct Shuffled
    {
        int pairs = 0;
        std::string refusal;
    };
    Shuffled Shuffle();

private:
    int PlaceOf(Cell cell) const { return cell.x * _height + cell.y; }
    Piece& PieceAt(Cell cell) { return _places[PlaceOf(cell)]; }
    int NextId(TileType type);

    bool CanGiveWay(Cell cell, Cell step) const;
    template <class Sight>
    std::vector<const Piece*> TwinsInSight(const Piece& piece, Cell from, Sight firstInSight) const;

    // Each of these notes its changes in _open, for undo.
    void Remember(const Piece& piece);
    void Relocate(const std::vector<const Piece*>& pieces, Cell by);
    void Take(Cell cell);
    void Uncover(const Piece& gone, std::vector<Piece>& uncovered);
    void SplitLinkGroup(int group);
    std::vector<Outcome::Step> Carry(TileDirection towards);

    std::vector<Piece> ReduceStacks(const std::vector<const Piece*>& hammered, int face);

    int _width = 0, _height = 0;
    std::vector<Piece> _places; // id 0: empty
    std::vector<int> _deck;
    int _nextNormalId = InitialNormalTileId, _nextSpecialId = InitialSpecialTileId;
    UndoRecord _open; // of the move that is being made
};

} // namespace game
