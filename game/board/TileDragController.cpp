/*
 * Turns touches on the board into moves. Press finds the piece under the finger and keeps its id
 * in _pressed; Drag slides the affected tiles along with the finger and highlights the partners
 * that a release would match; Release computes the final distance and gives the resulting moves to
 * PlayOrSelect, which plays a single move or lets the player choose among several. In multi-select
 * and hammer mode, a press goes to SelectPartner or Strike and starts no drag. A drag only moves
 * the pictures: the board stays unchanged until a move is played, and _displaced lists the tiles
 * that ReturnTiles has to bring back.
 */
#include "game/board/TileDragController.h"

#include "engine/values/Curve.h"
#include "game/board/TileEliminationHandler.h"
#include "game/board/TileHighlightController.h"
#include "game/board/TileManager.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include "game/services/AudioManager.h"
#include "game/services/VibrationManager.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace game
{

// One touch surface covers the whole board, above the masks, and the board's state determines the tile under
// the finger. So tiles whose removal is still being animated don't receive touches.
TileDragController::TileDragController()
{
    Ref<Node> surface = node.Parent()->Child("tilesTop");
    surface->pressed.Connect(this, &TileDragController::Press);
    surface->dragged.Connect(this, &TileDragController::Drag);
    surface->released.Connect(this, &TileDragController::Release);
}

// Looks at the cell under the pointer and the one below it. The lower tile wins where it is raised
// over the pointer, unless the upper one alone has been lifted out of this node.
const Piece* TileDragController::PieceUnder(Pointer pointer) const
{
    const TileManager& tiles = Game().Tiles();
    const Cell cell = tiles.UIToGridPosition(node.ToLocal(pointer.at));
    const Piece *piece = Game().board.At(cell),
                *below = Game().board.At(cell + OffsetOf(TileDirection::Down));
    if (!below || !tiles.TileOf(below->id)->IsRaisedOver(pointer.at))
        return piece;
    // The mask of a board mode can be between the two: then the lifted one is on top.
    auto isLifted = [&](const Piece& one) { return tiles.TileOf(one.id)->node.Parent() != Ref<Node>(node); };
    return piece && isLifted(*piece) && !isLifted(*below) ? piece : below;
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
        return Strike(piece);
    if (piece)
        Game().StopHint();
    else
        Game().CancelHint();
    Game().Highlight().ClearHighlight();
    if (!piece)
        return;
    if (!GuideLogic::Instance().CheckCanMove(piece))
        return RefuseInGuide(*piece);
    if (!FuncOf(piece->type).canSelect)
        return;

    // Tiles can still be displaced from an earlier slide. They go home before a new drag fills
    // _displaced.
    ReturnTiles();
    _pressed = piece->id;
    _pointer = pointer.id;
    // _axis may keep its old value: while the axis isn't fixed, DragVectorOf sets it anew before
    // reading it.
    _isAxisFixed = false;
    _blockedLog.clear();
    Game().Tiles().TileOf(_pressed)->SetSelected(true);
    ShowEliminatePreview(Game().board.FindMatches(*piece));
    if (FuncOf(piece->type).canMove)
        Game().Tiles().ShowLine(piece->cell);
    if (FuncOf(piece->type).canClickShake)
        Game().Tiles().TileOf(_pressed)->PlayClickShakeAnimation();
}

void TileDragController::RefuseInGuide(const Piece& piece)
{
    LogKit::I(
        Format("GuideLogic: Cannot move tile during guide. tile pos: {0},{1}", piece.cell.x, piece.cell.y));
    Game().Tiles().Refuse({&piece});
}

// Plays the move with the selected partner. A press anywhere else cancels the selection.
void TileDragController::SelectPartner(const Piece* partner)
{
    // A local copy, because `chosen` points into it and is still used after ExitMultiSelectMode.
    const std::vector<Move> moves = Game().MultiSelectMoves();
    const auto chosen = std::ranges::find(moves, partner ? partner->id : 0, &Move::partner);
    if (chosen == moves.end())
        return Game().CancelMultiSelectMode();
    Game().ExitMultiSelectMode();
    Game().Elimination().Play(*chosen);
}

// A press on an empty cell or on an obstacle cancels the hammer.
void TileDragController::Strike(const Piece* piece)
{
    if (!piece || !FuncOf(piece->type).canEliminate)
        return Game().CancelHammerMode();
    // While the hammer isn't ready, a press on a valid target does nothing and the mode stays on.
    if (Game().IsHammerReady())
        GameLogic::Instance().UseHammer(piece->id);
}

void TileDragController::Drag(Pointer pointer)
{
    const Piece* piece = Game().board.Find(_pressed);
    if (!piece || pointer.id != _pointer || !FuncOf(piece->type).canMove)
        return;

    // Both ends are converted before subtracting, so the difference is in this node's units, like
    // _minDragDistance.
    const Vec2 moved = node.ToLocal(pointer.at) - node.ToLocal(pointer.pressedAt);
    auto [direction, length] = DragVectorOf(moved);
    Slide slide = FindSlide(*piece, direction);
    if (slide.maxDistance == 0)
        LogBlockedDrag(*piece, direction);
    // The tiles follow the finger by fractions of a cell, up to the slide's limit; the preview
    // below works with whole cells.
    ShowSlide(slide, std::min(length, float(slide.maxDistance)), 0);

    const bool isTap = Length(moved) <= _minDragDistance; // if it is released here
    // With a pitch of 100, a drag of 140 has length 1.4 and counts as 1 cell; 160 counts as 2 if
    // the slide allows it. Release rounds in the same way, so the preview shows what a release
    // would match.
    int distance = isTap ? 0 : std::min(int(std::nearbyint(length)), slide.maxDistance);
    _isAxisFixed = _isAxisFixed || distance > 0;
    ShowEliminatePreview(distance ? Game().board.FindMatchesAfter(slide, distance)
                                  : Game().board.FindMatches(*piece));
    Game().Tiles().ShowLine(piece->cell + OffsetOf(direction) * distance);
}

// In the tutorial, a tile only slides in the direction that the animated hand shows.
Slide TileDragController::FindSlide(const Piece& piece, TileDirection direction) const
{
    const std::optional<Move> shown = GuideLogic::Instance().CurrentMove();
    if (shown && shown->direction != direction)
        return {};
    return Game().board.FindSlide(piece, direction);
}

// Folds the drag into one quadrant, so only its steepness counts. With the default threshold of 45
// there is always an axis, and exactly 45 degrees is horizontal. With a threshold of 30, a drag at
// 20 degrees is horizontal, one at 70 is vertical and one at 40 has no axis.
TileDragController::DragDirection TileDragController::AxisOf(Vec2 moved) const
{
    const float angle =
        std::atan2(std::abs(moved.y), std::abs(moved.x)) * 180 / std::numbers::pi_v<float>; // 0 to 90
    return angle <= _directionAngleThreshold        ? DragDirection::Horizontal
           : angle >= 90 - _directionAngleThreshold ? DragDirection::Vertical
                                                    : DragDirection::None;
}

// Keeps only the part of the drag along its axis: with a pitch of 100, (80, 30) lies at about 21
// degrees and becomes Right with length 0.8. The axis is chosen again on each call until Drag
// fixes it. The sign is read every time, so the finger can still reverse the tile on a fixed axis.
TileDragController::DragVector TileDragController::DragVectorOf(Vec2 moved)
{
    constexpr float AxisDistance = 16; // canvas units; a shorter drag has no direction yet
    if (Length(moved) < AxisDistance)
        return {};
    if (!_isAxisFixed)
        _axis = AxisOf(moved);
    if (_axis == DragDirection::None)
        return {};
    const float pitch = Game().gridConfig.Pitch();
    if (_axis == DragDirection::Horizontal)
        return {moved.x > 0 ? TileDirection::Right : TileDirection::Left, std::abs(moved.x) / pitch};
    return {moved.y > 0 ? TileDirection::Up : TileDirection::Down, std::abs(moved.y) / pitch};
}

void TileDragController::LogBlockedDrag(const Piece& piece, TileDirection direction)
{
    // insert reports false for a direction that is already in the set, so the many events of one
    // drag log it once.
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
    // Grid rows count downwards while canvas y points up, hence the minus.
    Vec2 by = Vec2{float(step.x), float(-step.y)} * (length * Game().gridConfig.Pitch());
    for (const Piece* piece : slide.pieces)
    {
        Ref<Tile> tile = Game().Tiles().TileOf(piece->id);
        // Measured from the cell and not from the current position, so repeated drag events don't
        // add up.
        tile->node.MoveTo(Game().Tiles().GridToUIPosition(piece->cell) + by, seconds);
        pushed.push_back(piece->id);
    }
    // Tiles that are still pushed must leave _displaced first, because ReturnTiles sends home
    // whatever is in it and empties it. For the same reason the new list is stored only
    // afterwards. Tiles drop out when the finger reverses or changes the axis.
    std::erase_if(_displaced, [&](int id) { return std::ranges::find(pushed, id) != pushed.end(); });
    ReturnTiles(0); // only the tiles that are no longer pushed
    _displaced = std::move(pushed);
}

// Easing curve of a tile that springs back over this distance: it arrives after `arrival` (0 to 1), then
// bounces off its cell.
static Curve SpringBack(float distance, float arrival)
{
    struct Swing
    {
        float time, gap; // time as a fraction of the bounce; gap to the cell in canvas units
    };
    constexpr Swing bounce[] = {{0.12f, 5}, {0.22f, 10}, {0.34f, 5}, {0.46f, 2}, {0.56f, 3},
                                {0.66f, 5}, {0.78f, 3},  {0.88f, 2}, {1, 0}};
    Curve curve{{{0, 0}, {arrival, 1}}};
    // Turns each gap into a fraction of the distance: over 100 units, a gap of 10 gives the value
    // 0.9. The limits keep a very short way from dividing by zero or bouncing back beyond its
    // starting point.
    for (auto [time, gap] : bounce)
        curve.keys.push_back({Lerp(arrival, 1, time), 1 - std::min(gap / std::max(distance, 1.f), 1.f)});
    return curve;
}

void TileDragController::ReturnTiles(float bounceSeconds)
{
    const float seconds = _pushBackDuration + bounceSeconds;
    for (int id : std::exchange(_displaced, {}))
        if (const Piece* piece = Game().board.Find(id))
        {
            Node& tile = Game().Tiles().TileOf(id)->node;
            const Vec2 home = Game().Tiles().GridToUIPosition(piece->cell);
            tile.MoveTo(home, seconds, SpringBack(Length(home - tile.position), _pushBackDuration / seconds));
        }
}

void TileDragController::Release(Pointer pointer)
{
    if (!_pressed || pointer.id != _pointer)
        return;
    // Looked up before ResetDragData sets _pressed to 0. The reset precedes the checks below so
    // that highlights and line vanish even if no move follows.
    const Piece* piece = Game().board.Find(_pressed);
    Vec2 moved = node.ToLocal(pointer.at) - node.ToLocal(pointer.pressedAt);
    auto [direction, length] = DragVectorOf(moved);
    ResetDragData();
    if (!piece || !FuncOf(piece->type).canMove || !GameLogic::Instance().IsGameActive)
        return;

    if (Length(moved) <= _minDragDistance)
        return Tap(*piece);
    Slide slide = FindSlide(*piece, direction);
    int distance = std::min(int(std::nearbyint(length)), slide.maxDistance);
    // A drag that is too long for a tap can still be blocked or round to 0: 55 units at a pitch of
    // 120 are 0.46 cells. It then plays a match in place, but doesn't highlight equal tiles as Tap
    // does.
    if (distance == 0)
        return PlayOrSelect(FindMovesInPlace(*piece));

    std::vector<Move> moves;
    for (const Piece* partner : Game().board.FindMatchesAfter(slide, distance))
        moves.push_back({piece->id, partner->id, direction, distance});
    // Several moves leave the tiles waiting here for a choice. A single one is put into place by
    // TileEliminationHandler::Play.
    if (moves.size() > 1)
        ShowSlide(slide, float(distance), 0.1f); // snap into the nearest cell
    PlayOrSelect(moves);
}

void TileDragController::Tap(const Piece& piece)
{
    std::vector<Move> moves = FindMovesInPlace(piece);
    if (moves.empty())
    {
        Game().Highlight().HighlightSameTypeTiles(piece);
        VibrationManager::PlayClickTileVibration();
    }
    PlayOrSelect(moves);
}

std::vector<Move> TileDragController::FindMovesInPlace(const Piece& piece) const
{
    std::vector<Move> moves;
    for (const Piece* partner : Game().board.FindMatches(piece))
        moves.push_back({.tile = piece.id, .partner = partner->id});
    return moves;
}

// No move means a bounce back, one is played, several wait for a choice. moves[0] is read only if
// there are at least two. For a single slide, ReturnTiles also empties _displaced before Play puts
// the tiles into their new cells.
void TileDragController::PlayOrSelect(std::vector<Move> moves)
{
    if (moves.empty())
        AudioManager::PlaySoundByName("move_fail");
    // Slid tiles stay where they were pushed until a partner is selected.
    if (moves.size() < 2 || moves[0].distance == 0)
        ReturnTiles(moves.empty() ? BounceSeconds : 0);
    if (moves.size() > 1)
        return Game().EnterMultiSelectMode(std::move(moves));
    if (moves.size() == 1)
        Game().Elimination().Play(moves[0]);
}

// Leaves _displaced alone: a caller that wants the tiles back in their cells also needs
// ReturnTiles.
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
    // Drag calls this for each event, mostly with the same partners, whose highlights then stay
    // untouched.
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
