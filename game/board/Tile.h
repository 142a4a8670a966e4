#pragma once

#include "framework/core/Names.h"
#include "game/board/rules/Piece.h"

namespace game
{

// Why a tile is lit. It stays lit while there is a reason left.
enum class ETileHighlightState { EliminatePreview = 1, SameType = 2, MultiSelect = 4, Hint = 8 };

enum class DealInEffectType { FromTopDrop, RotateAndFade, ScalePop, Scale, ScaleAndFade, SlideFromSides };

// A tile on the screen: it shows one piece of the board and its state. The rules decide how it may move.
class Tile : public Component
{
public:
    Tile();

    // Shows its face and the decoration of its kind. Can be called again, with another face.
    void Show(const Piece& piece);
    const Piece& GetPiece() const { return _piece; }
    int ID() const { return _piece.id; }

    // The neighbours of its group, around which the cord runs; only for linked tiles.
    void ShowLinks(const std::vector<TileDirection>& neighbours);

    void SetSelected(bool isSelected); // pressed
    void SetHighlight(ETileHighlightState reason, bool isSet);
    void SetFrozeActive(bool isFrozen); // no move is left
    void SetGhost();                    // only a picture of a tile, half to be seen

    // Comes to where it stands now, and can't be seen before.
    Task PlayShowAnimation(float delay, DealInEffectType effect, float duration, Vec2 dropsFrom,
                           bool fromLeft);

    void PlayScaleAnimation();      // a little hop while it is lit
    float PlayHintShakeAnimation(); // "like this one"; tells how many seconds it takes
    void StopHintShakeAnimation();
    void PlayClickShakeAnimation(); // frozen in place; again only after a while
    void PlayRefuseAnimation();     // "not me", again at each press
    void PlayEliminateEffect();     // the ice breaks, the cloth flies up
    void ProcessEnterEffect();      // a stack's next tile rises

private:
    void Dress();
    void Undress();
    Ref<Node> Wear(const std::string& garment);

    using IsLinked = std::function<bool(Cell)>;
    Ref<Node> AddToCord(const std::string& piece, Vec2 position, Vec2 size);
    void AddCordLine(Cell side, const IsLinked& isLinked);
    void AddCordCorners(int x, const IsLinked& isLinked);

    void ShowFrame();
    Task Pulse();

    const Ref<Node> _card = Child("an_card"), _face = Child("img_face"), _frame = Child("tileSelect");
    std::vector<Ref<Node>> _worn; // the decoration of its kind
    Ref<Node> _cord;

    Piece _piece;
    bool _isSelected = false;
    int _highlight = 0; // all reasons together
    Task _pulse, _hintShake, _clickShake;
};

} // namespace game
