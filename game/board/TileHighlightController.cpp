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
    _hint = {};
    ClearHintView();
}

Task TileHighlightController::PlayHintAnimation(std::vector<Move> moves, bool isCounted)
{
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
    _shown = move;
    if (move.distance)
        co_await PlayGhostSlide(move);
    else
    {
        SetHint(move, true);
        co_await _hand->PlayClickHandHint(TileToTap(move)->node.WorldPosition());
    }
    co_await Seconds(0.5f);
}

// The hand covers the cells below and to the right of the tapped tile, so the other tile must not be there.
Ref<Tile> TileHighlightController::TileToTap(const Move& move) const
{
    auto place = [this](int id) {
        Cell cell = Game().board.Find(id)->cell;
        return std::pair(cell.y, cell.x);
    };
    return Game().Tiles().TileOf(
        std::max(move.tile, move.partner, [&](int a, int b) { return place(a) < place(b); }));
}

// Demonstrates a slide with half-transparent copies; the tiles themselves stay in place.
Task TileHighlightController::PlayGhostSlide(Move move)
{
    const Piece* piece = Game().board.Find(move.tile);
    Cell step = OffsetOf(move.direction) * move.distance;
    std::vector<Vec2> ends;
    for (const Piece* pushed : Game().board.FindSlide(*piece, move.direction).pieces)
    {
        Ref<Node> tile = &Game().Tiles().TileOf(pushed->id)->node;
        Ref<Node> ghost = tile->Copy();
        ghost->BringToFront();
        ghost->Get<Tile>()->SetGhost();
        _hintTileClones.push_back(ghost);
        ends.push_back(Game().Tiles().GridToUIPosition(pushed->cell + step));
    }
    co_await _hand->PlayDragHandHint(_hintTileClones[0]->WorldPosition());

    constexpr float SlideSeconds = 0.5f;
    for (size_t i = 0; i < ends.size(); ++i)
        _hintTileClones[i]->MoveTo(ends[i], SlideSeconds, InOutQuad);
    Vec2 end = Game().Tiles().node.ToWorld(ends[0]);
    co_await _hand->MoveHand(end, SlideSeconds, InOutQuad);
    _hand->PlayDragHandUp();
    if (Ref<Tile> partner = Game().Tiles().TileOf(move.partner))
        partner->SetHighlight(ETileHighlightState::Hint, true);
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
    for (const Ref<Node>& ghost : std::exchange(_hintTileClones, {}))
        if (ghost)
            ghost->Destroy();
    _hand->HideHand();
}

} // namespace game
