#include "game/board/TileDragController.h"

#include "game/board/TileEliminationHandler.h"
#include "game/board/TileHighlightController.h"
#include "game/board/TileManager.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include "game/services/AudioManager.h"
#include "game/services/VibrationManager.h"
#include <algorithm>
#include <cmath>

namespace game
{

// One touch surface covers the whole board, above the masks, and the cell under the finger determines the
// tile. So tiles whose removal is still being animated don't receive touches.
TileDragController::TileDragController()
{
    Ref<Node> surface = node.Parent()->Child("tilesTop");
    surface->pressed.Connect(this, &TileDragController::Press);
    surface->dragged.Connect(this, &TileDragController::Drag);
    surface->released.Connect(this, &TileDragController::Release);
}

const Piece* TileDragController::PieceUnder(Pointer pointer) const
{
    return Game().board.At(Game().Tiles().UIToGridPosition(node.ToLocal(pointer.at)));
}

void TileDragController::Press(Pointer pointer)
{
    if (!GameLogic::Instance().IsGameActive)
        return LogKit::I("IsGameAction false");
    if (_pressed)
        return LogKit::I("IsDraggingPointer false or activePointerId not match");
    if (Game().isTileAction)
        return LogKit::I("IsAction false");
    const Piece* piece = PieceUnder(pointer);
    if (Game().Mode() == EBoardMode::MultiSelect)
        return SelectPartner(piece);
    if (Game().Mode() == EBoardMode::Hammer)
        return piece ? GameLogic::Instance().UseHammer(piece->id) : Game().CancelHammerMode();
    if (piece)
        Game().StopHint();
    else
        Game().CancelHint();
    Game().Highlight().ClearHighlight();
    if (!GuideLogic::Instance().CheckCanMove(piece))
        return RefuseInGuide(piece);
    if (!piece || !FuncOf(piece->type).canSelect)
        return;

    ReturnTiles();
    _pressed = piece->id;
    _pointer = pointer.id;
    _isAxisFixed = false;
    _blockedLog.clear();
    Game().Tiles().TileOf(_pressed)->SetSelected(true);
    ShowEliminatePreview(Game().board.FindMatches(*piece));
    if (FuncOf(piece->type).canMove)
        Game().Tiles().ShowLine(piece->cell);
    if (FuncOf(piece->type).canClickShake)
        Game().Tiles().TileOf(_pressed)->PlayClickShakeAnimation();
}

void TileDragController::RefuseInGuide(const Piece* piece)
{
    if (!piece)
        return Game().Tiles().Refuse({});
    LogKit::I(
        Format("GuideLogic: Cannot move tile during guide. tile pos: {0},{1}", piece->cell.x, piece->cell.y));
    Game().Tiles().Refuse({piece});
}

// Plays the move with the selected partner. A press anywhere else cancels the selection.
void TileDragController::SelectPartner(const Piece* partner)
{
    std::optional<Move> chosen;
    for (const Move& move : Game().MultiSelectMoves())
        if (partner && move.partner == partner->id)
            chosen = move;
    Game().ExitMultiSelectMode();
    if (chosen)
        Game().Elimination().Play(*chosen);
}

void TileDragController::Drag(Pointer pointer)
{
    const Piece* piece = Game().board.Find(_pressed);
    if (!piece || pointer.id != _pointer || !FuncOf(piece->type).canMove)
        return;

    auto [direction, length] = DragVectorOf(node.ToLocal(pointer.at) - node.ToLocal(pointer.pressedAt));
    Slide slide = Game().board.FindSlide(*piece, direction);
    if (slide.maxDistance == 0)
        LogBlockedDrag(*piece, direction);
    ShowSlide(slide, std::min(length, float(slide.maxDistance)), 0);

    int distance = std::min(int(std::nearbyint(length)), slide.maxDistance);
    _isAxisFixed = _isAxisFixed || distance > 0;
    ShowEliminatePreview(distance ? Game().board.FindMatchesAfter(slide, distance)
                                  : Game().board.FindMatches(*piece));
    Game().Tiles().ShowLine(piece->cell + OffsetOf(direction) * distance);
}

TileDragController::DragVector TileDragController::DragVectorOf(Vec2 moved)
{
    constexpr float AxisDistance = 16; // canvas units; a shorter drag has no direction yet
    if (Length(moved) < AxisDistance)
        return {};
    if (!_isAxisFixed)
        _axis = std::abs(moved.x) > std::abs(moved.y) ? DragDirection::Horizontal : DragDirection::Vertical;
    const float pitch = Game().gridConfig.Pitch();
    if (_axis == DragDirection::Horizontal)
        return {moved.x > 0 ? TileDirection::Right : TileDirection::Left, std::abs(moved.x) / pitch};
    return {moved.y > 0 ? TileDirection::Up : TileDirection::Down, std::abs(moved.y) / pitch};
}

void TileDragController::LogBlockedDrag(const Piece& piece, TileDirection direction)
{
    if (direction == TileDirection::None || !_blockedLog.insert(direction).second)
        return;
    LogKit::W(Format("[拖拽失灵] ProcessDragStart失败 - Tile({0},{1}), 锁定轴向: {2}, 方向: {3}, 方块数: 0, "
                     "最大距离: 0",
                     piece.cell.x, piece.cell.y, _axis, direction));
}

void TileDragController::ShowSlide(const Slide& slide, float length, float seconds)
{
    std::vector<int> pushed;
    Cell step = OffsetOf(slide.direction);
    Vec2 by = Vec2{float(step.x), float(-step.y)} * (length * Game().gridConfig.Pitch());
    for (const Piece* piece : slide.pieces)
    {
        Ref<Tile> tile = Game().Tiles().TileOf(piece->id);
        tile->node.MoveTo(Game().Tiles().GridToUIPosition(piece->cell) + by, seconds);
        pushed.push_back(piece->id);
    }
    std::erase_if(_displaced, [&](int id) { return std::ranges::find(pushed, id) != pushed.end(); });
    ReturnTiles(); // only the tiles that are no longer pushed
    _displaced = std::move(pushed);
}

void TileDragController::ReturnTiles()
{
    for (int id : std::exchange(_displaced, {}))
        if (const Piece* piece = Game().board.Find(id))
            Game().Tiles().TileOf(id)->node.MoveTo(Game().Tiles().GridToUIPosition(piece->cell),
                                                   _pushBackDuration);
}

void TileDragController::Release(Pointer pointer)
{
    if (!_pressed || pointer.id != _pointer)
        return;
    const Piece* piece = Game().board.Find(_pressed);
    Vec2 moved = node.ToLocal(pointer.at) - node.ToLocal(pointer.pressedAt);
    auto [direction, length] = DragVectorOf(moved);
    ResetDragData();
    if (!piece || !GameLogic::Instance().IsGameActive)
        return;

    Slide slide = Game().board.FindSlide(*piece, direction);
    int distance = std::min(int(std::nearbyint(length)), slide.maxDistance);
    if (Length(moved) <= _minDragDistance || distance == 0)
        return Tap(*piece);

    std::vector<Move> moves;
    for (const Piece* partner : Game().board.FindMatchesAfter(slide, distance))
        moves.push_back({piece->id, partner->id, direction, distance});
    if (moves.size() > 1)
        ShowSlide(slide, float(distance), 0.1f); // snap into the nearest cell
    PlayOrSelect(moves);
}

void TileDragController::Tap(const Piece& piece)
{
    if (!FuncOf(piece.type).canMove)
        return ReturnTiles();
    std::vector<Move> moves;
    for (const Piece* partner : Game().board.FindMatches(piece))
        moves.push_back({.tile = piece.id, .partner = partner->id});
    if (moves.empty())
    {
        Game().Highlight().HighlightSameTypeTiles(piece);
        VibrationManager::PlayClickTileVibration();
    }
    PlayOrSelect(moves);
}

void TileDragController::PlayOrSelect(std::vector<Move> moves)
{
    if (moves.empty())
        AudioManager::PlaySoundByName("move_fail");
    if (moves.size() > 1)
        return Game().EnterMultiSelectMode(std::move(moves)); // pushed tiles stay in place until then
    ReturnTiles();
    if (moves.size() == 1)
        Game().Elimination().Play(moves[0]);
}

void TileDragController::ResetDragData()
{
    if (Ref<Tile> tile = Game().Tiles().TileOf(std::exchange(_pressed, 0)))
        tile->SetSelected(false);
    ClearPreview();
    Game().Tiles().HideLine();
}

void TileDragController::ShowEliminatePreview(const std::vector<const Piece*>& partners)
{
    std::vector<int> wanted;
    for (const Piece* partner : partners)
        wanted.push_back(partner->id);
    if (wanted == _preview)
        return;
    ClearPreview();
    _preview = wanted;
    for (int id : _preview)
        Game().Tiles().TileOf(id)->SetHighlight(ETileHighlightState::EliminatePreview, true);
}

void TileDragController::ClearPreview()
{
    for (int id : std::exchange(_preview, {}))
        if (Ref<Tile> tile = Game().Tiles().TileOf(id))
            tile->SetHighlight(ETileHighlightState::EliminatePreview, false);
}

} // namespace game
