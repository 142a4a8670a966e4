#pragma once

#include "framework/core/UsingEngine.h"
#include "game/rules/Piece.h"

namespace game
{

// Reasons to highlight a tile, as bit flags. The tile stays highlighted while any of them is set.
enum class ETileHighlightState { EliminatePreview = 1, SameType = 2, MultiSelect = 4, Hint = 8 };

enum class DealInEffectType { FromTopDrop, RotateAndFade, ScalePop, Scale, ScaleAndFade, SlideFromSides };

// Displays one Piece of the board on the screen, with its highlights and animations. Board has the rules.
class Tile : public Component
{
public:
    Tile();

    // Displays the face and the decoration of the piece's type. Call it again when the piece has changed.
    void Show(const Piece& piece);
    const Piece& GetPiece() const { return _piece; }
    int ID() const { return _piece.id; }
    bool IsRaisedOver(Vec2 world) const; // the upper card of a stack covers the edge of the tile above

    // Draws this tile's part of the outline around its link group. `neighbors` are the directions,
    // diagonals included, in which it has neighbors of the same group.
    void ShowLinks(const std::vector<TileDirection>& neighbors);

    void SetSelected(bool isSelected); // gold frame of the pressed tile
    void SetHighlight(ETileHighlightState reason, bool isSet);
    void SetFrozeActive(bool isFrozen); // grayed out, because no move is left
    void SetGhost();                    // half-transparent, for hint animations

    // Deal-in animation to the current position. The tile is invisible for `delay` seconds and a short time
    // that depends on the effect. FromTopDrop starts `dropHeight` above its position.
    Task PlayShowAnimation(float delay, DealInEffectType effect, float duration, float dropHeight,
                           bool fromLeft);

    void PlayScaleAnimation();      // a small hop of a highlighted tile
    float PlayHintShakeAnimation(); // marks tiles of the same face; returns its duration in seconds
    void StopHintShakeAnimation();
    void PlayClickShakeAnimation(); // of a tile that can't slide; ignored while it is playing
    void PlayRejectAnimation();     // the press is refused; restarts at each press
    Task PlayEliminateEffect();     // removes the decoration: ice breaks, cloth flies up
    void ProcessEnterEffect();      // a newly revealed Layered tile rises

private:
    void AddDecoration();
    void RemoveDecoration();
    Ref<Node> AddDecorationNode(const std::string& prefab);
    Vec2 CardPosition() const;

    using IsLinked = std::function<bool(Cell)>;
    Ref<Node> AddOutlinePart(const std::string& name, Vec2 position, Vec2 size);
    void AddOutlineSide(Cell side, const IsLinked& isLinked);
    void AddOutlineCorners(int x, const IsLinked& isLinked);

    void ShowFrame();
    Task Pulse();
    Task ShakeSideways();

    const Ref<Node> _card = Child("an_card"), _face = Child("img_face"), _frame = Child("tileSelect");
    std::vector<Ref<Node>> _decorations; // nodes of the decoration
    Ref<Node> _linkOutline;

    Piece _piece;
    bool _isSelected = false;
    int _highlight = 0; // bits of ETileHighlightState
    Task _pulse, _hintShake, _clickShake, _rejection;
};

} // namespace game
