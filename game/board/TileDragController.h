#pragma once

#include "game/board/GameManager.h"
#include "game/board/Tile.h"

namespace game
{

// Handles the finger on the board: it taps a tile, or slides it with all that it pushes. One finger counts.
class TileDragController : public Component
{
public:
    TileDragController();

    bool IsDragging() const { return _pressed != 0; }
    void ResetDragData(); // the finger has lost its tile
    void PushBack();      // slides the tiles back when there was no move

private:
    void Press(Pointer pointer);
    void Refuse(const Piece* piece);
    void Drag(Pointer pointer);
    void Release(Pointer pointer);
    void Choose(const Piece* partner);
    const Piece* PieceUnder(Pointer pointer) const;
    void Tap(const Piece& piece);
    void Decide(std::vector<Move> moves);

    // Where the finger has pushed the tile.
    struct Push
    {
        TileDirection direction = TileDirection::None;
        float way = 0; // in cells
    };
    Push PushOf(Vec2 moved);
    void ShowSlide(const Slide& slide, float way, float seconds);
    void ShowEliminatePreview(const std::vector<const Piece*>& partners);
    void ClearPreview();

    GameManager& Game() const { return *node.Get<GameManager>(); }

    const float _minDragDistance = Setting("minDragDistance", 50.0f); // within it, a release is a tap
    const float _pushBackDuration = Setting("pushBackDuration", 0.15f);

    int _pressed = 0, _pointer = 0; // the tile, the finger
    enum class DragDirection {
        None,
        Horizontal,
        Vertical
    } _axis = DragDirection::None; // stays while it leads on
    bool _isAxisSure = false;      // the finger has gone far enough to tell
    std::vector<int> _slid;        // tiles that are away from home
    std::vector<int> _preview;
};

} // namespace game
