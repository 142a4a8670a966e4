#pragma once

#include "game/board/GameManager.h"
#include "game/board/GuideHandController.h"
#include "game/board/Tile.h"

namespace game
{

// Highlights the tiles with the same face as a tapped one, and plays hint animations.
class TileHighlightController : public Component
{
public:
    void HighlightSameTypeTiles(const Piece& piece); // for about a second
    void ClearHighlight();

    void ShowHint(std::vector<Move> moves, bool isCounted); // loops until stopped; isCounted: shows "2 of 5"
    void StopHintAnimation();
    bool IsHinting() const { return _hint.Running(); }

private:
    Task PlayHintAnimation(std::vector<Move> moves, bool isCounted);
    Task PlaySingleHintRound(Move move);
    Task PlayGhostSlide(Move move);
    void AddGhost(const Piece& piece, Vec2 end);
    void SetHint(const Move& move, bool isLit);
    void ClearHintView();

    GameManager& Game() const { return *node.Get<GameManager>(); }

    const Ref<GuideHandController> _hand = node.Parent()->Child<GuideHandController>("obj_hand");
    Task _hint;
    Move _shown;
    struct Ghost
    {
        Ref<Tile> tile, copy;
        Vec2 end; // position after the slide
    };
    std::vector<Ghost> _ghosts; // of all tiles that the shown slide moves
    std::vector<int> _currentHighlightedTiles;
    Task _clearing;
};

} // namespace game
