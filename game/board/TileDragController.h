#pragma once

#include "game/board/GameManager.h"
#include <set>

namespace game
{

// Handles touch input on the board: taps on tiles, and drags that slide them. Only the first finger counts.
class TileDragController : public Component
{
public:
    TileDragController();

    bool IsDragging() const { return _pressed != 0; }
    void ResetDragData(); // cancels the current press or drag
    // Displaced tiles spring back to their cells.
    void ReturnTiles(float bounceSeconds = BounceSeconds);

private:
    static constexpr float BounceSeconds = 0.1f; // after a failed move

    void Press(Pointer pointer);
    void RefuseInGuide(const Piece& piece);
    void Drag(Pointer pointer);
    void Release(Pointer pointer);
    void SelectPartner(const Piece* partner);
    void Strike(const Piece* piece);
    const Piece* PieceUnder(Pointer pointer) const;
    void Tap(const Piece& piece);
    std::vector<Move> FindMovesInPlace(const Piece& piece) const; // those without a slide
    void PlayOrSelect(std::vector<Move> moves);

    // Direction and length of a drag.
    struct DragVector
    {
        TileDirection direction = TileDirection::None;
        float length = 0; // in cells
    };
    enum class DragDirection { None, Horizontal, Vertical };
    DragDirection AxisOf(Vec2 moved) const;
    DragVector DragVectorOf(Vec2 moved);
    Slide FindSlide(const Piece& piece, TileDirection direction) const;
    void LogBlockedDrag(const Piece& piece, TileDirection direction);
    void ShowSlide(const Slide& slide, float length, float seconds);
    void ShowEliminatePreview(const std::vector<const Piece*>& partners);
    void ClearPreview();

    GameManager& Game() const { return *node.Get<GameManager>(); }

    const float _minDragDistance = Setting("minDragDistance", 50.0f); // canvas units; else it is a tap
    // The largest angle between a drag and its axis, in degrees. Below 45, drags in between move nothing.
    const float _directionAngleThreshold = Setting("directionAngleThreshold", 45.0f);
    const float _pushBackDuration = Setting("pushBackDuration", 0.15f);

    int _pressed = 0, _pointer = 0; // ids of the pressed piece and of the finger; 0: none
    DragDirection _axis = DragDirection::None;
    bool _isAxisFixed = false;           // since the tile has moved by a cell, until the release
    std::set<TileDirection> _blockedLog; // directions whose blocked drags were logged since the press
    std::vector<int> _displaced;         // ids of tiles displaced from their cells
    std::vector<int> _preview;           // ids of the highlighted partners
};

} // namespace game
