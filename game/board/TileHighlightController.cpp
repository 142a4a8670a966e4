/*
 * Highlights tiles in two independent ways. HighlightSameTypeTiles marks the equals of a piece for
 * a moment, and ClearHighlight undoes it, by timer or earlier on request. ShowHint runs an endless
 * coroutine that demonstrates the given moves in turn, using the hand and, for slides,
 * half-transparent copies. What a round has put on the board is kept in _shown and _ghosts, so
 * ClearHintView can remove it at whatever point the animation is stopped.
 */
#include "game/board/TileHighlightController.h"

#include "framework/App.h"
#include "game/board/TileManager.h"
#include "game/player/EventDefines.h"
#include "game/player/RemoteConfigManager.h"
#include <algorithm>

namespace game
{

void TileHighlightController::HighlightSameTypeTiles(const Piece& piece)
{
    ClearHighlight();
    if (!FuncOf(piece.type).canHighLight)
        return;
    const bool isShaken =
        RemoteConfigManager::Instance().highlight.type == RemoteHighlightConfig::Type::Shake;
    // Used when tiles are lit; when they shake, the length of the shake replaces it.
    float seconds = 1;
    for (const Piece* other : Game().board.Pieces())
        if (other->face == piece.face && FuncOf(other->type).canHighLight && FuncOf(other->type).canEliminate)
        {
            Ref<Tile> tile = Game().Tiles().TileOf(other->id);
            if (isShaken)
            {
                tile->node.BringToFront();
                seconds = tile->PlayHintShakeAnimation();
            }
            else
            {
                tile->SetHighlight(ETileHighlightState::SameType, true);
                tile->PlayScaleAnimation();
            }
            _currentHighlightedTiles.push_back(other->id);
        }
    _clearing = After(seconds, [this] { ClearHighlight(); });
}

void TileHighlightController::ClearHighlight()
{
    if (_currentHighlightedTiles.empty())
        return;
    // Undoes both styles, whichever was used. The sort afterwards restores the draw order that
    // BringToFront changed for shaking tiles.
    for (int id : std::exchange(_currentHighlightedTiles, {}))
        if (Ref<Tile> tile = Game().Tiles().TileOf(id))
        {
            tile->StopHintShakeAnimation();
            tile->SetHighlight(ETileHighlightState::SameType, false);
        }
    Game().Tiles().ProcessAllTileSortOrder();
}

void TileHighlightController::ShowHint(std::vector<Move> moves, bool isCounted)
{
    StopHintAnimation();
    if (moves.empty())
        return LogKit::W("[提醒功能] 没有找到可提示的方块");
    _hint = PlayHintAnimation(std::move(moves), isCounted);
}

void TileHighlightController::StopHintAnimation()
{
    // The loop in PlayHintAnimation has no exit of its own; dropping its task ends it.
    _hint = {};
    ClearHintView();
}

Task TileHighlightController::PlayHintAnimation(std::vector<Move> moves, bool isCounted)
{
    // `moves` must not be empty, which ShowHint ensures. With three moves, the counter shows 1, 2
    // and 3 of 3, then begins again at 1.
    for (size_t i = 0;; i = (i + 1) % moves.size())
    {
        if (isCounted)
            App::Event->DispatchEvent(EventDefines::OnHintStageCountChange, int(i) + 1, int(moves.size()));
        co_await Seconds(0.3f);
        co_await PlaySingleHintRound(moves[i]);
        ClearHintView();
        co_await Seconds(0.25f);
    }
}

Task TileHighlightController::PlaySingleHintRound(Move move)
{
    // Set before anything is lit, so that an interrupted round can still be cleared.
    _shown = move;
    if (move.distance)
        co_await PlayGhostSlide(move);
    else
    {
        SetHint(move, true);
        co_await _hand->PlayClickHandHint(Game().Tiles().TileOf(move.tile)->node.WorldPosition());
    }
    co_await Seconds(0.5f);
}

// Demonstrates a slide with half-transparent copies; the tiles themselves stay in place.
Task TileHighlightController::PlayGhostSlide(Move move)
{
    const Cell step = OffsetOf(move.direction) * move.distance;
    Slide slide = Game().board.FindSlide(*Game().board.Find(move.tile), move.direction);
    // AddGhost brings each copy to the front, so the last one added ends up on top: the one with
    // the largest y.
    std::ranges::sort(slide.pieces, {}, [](const Piece* piece) { return piece->cell.y; }); // draw order
    for (const Piece* piece : slide.pieces)
        AddGhost(*piece, Game().Tiles().GridToUIPosition(piece->cell + step));
    // The dragged tile has to be among the slide's pieces, as the search result is used unchecked.
    // It is copied to remain usable across the waits.
    const Ghost dragged =
        *std::ranges::find(_ghosts, move.tile, [](const Ghost& ghost) { return ghost.tile->ID(); });
    co_await _hand->PlayDragHandHint(dragged.copy->node.WorldPosition());

    constexpr float SlideSeconds = 0.5f;
    // Not awaited: the hand moves with the same duration and easing, so it stays on the dragged
    // copy. `end` is a position in the board's node and is converted to world space for the hand.
    for (const Ghost& ghost : _ghosts)
        ghost.copy->node.MoveTo(ghost.end, SlideSeconds, InOutQuad);
    co_await _hand->MoveHand(Game().Tiles().node.ToWorld(dragged.end), SlideSeconds, InOutQuad);
    _hand->PlayDragHandUp();
    for (const Ref<Tile>& tile : {dragged.copy, Game().Tiles().TileOf(move.partner)})
        tile->SetHighlight(ETileHighlightState::Hint, true);
}

// Dims the tile itself: its face must not shine through a copy that slides over it.
void TileHighlightController::AddGhost(const Piece& piece, Vec2 end)
{
    constexpr float DimmedAlpha = 0.3f;
    Ref<Tile> tile = Game().Tiles().TileOf(piece.id);
    // Copied before the tile is dimmed, so the copy doesn't take over the lowered alpha.
    Ref<Tile> copy = tile->node.Copy()->Get<Tile>();
    copy->SetGhost();
    copy->node.BringToFront();
    tile->node.alpha = DimmedAlpha;
    _ghosts.push_back({tile, copy, end});
}

void TileHighlightController::SetHint(const Move& move, bool isLit)
{
    for (int id : {move.tile, move.partner})
        if (Ref<Tile> tile = Game().Tiles().TileOf(id))
            tile->SetHighlight(ETileHighlightState::Hint, isLit);
}

void TileHighlightController::ClearHintView()
{
    SetHint(std::exchange(_shown, {}), false);
    // The list is emptied as it is read, so clearing again does no harm. Either tile may be gone
    // by now, hence the checks.
    for (const Ghost& ghost : std::exchange(_ghosts, {}))
    {
        if (ghost.tile)
            ghost.tile->node.alpha = 1;
        if (ghost.copy)
            ghost.copy->node.Destroy();
    }
    _hand->HideHand();
}

} // namespace game
