/*
 * Keeps a tile node for each piece and brings the nodes in line with the board after it has
 * changed. ShowBoard and ShowBoardAfterUndo first call ShowPieces, which matches nodes to pieces
 * by id, and then move the tiles to their cells. A detached tile leaves `_tiles` but stays a child
 * node until its caller destroys it, and `_removalCells` notes where it left, so that an undo can
 * start there. Draw order is the order of children, so lifting tiles to another parent and back
 * ends with a new sort.
 */
#include "game/board/TileManager.h"

#include "game/board/ConfigManager.h"
#include "game/flow/GameLogic.h"
#include "game/rules/LinkGroup.h"
#include "game/services/AudioManager.h"
#include <algorithm>
#include <cmath>

namespace game
{

// The board is centered on the origin, and y grows downwards in cells but upwards here. With 5
// columns, 7 rows and a pitch of 100, cell (0, 0) lies at (-200, 300) and cell (4, 6) at (200,
// -300).
Vec2 TileManager::GridToUIPosition(Cell cell) const
{
    float pitch = Game().gridConfig.Pitch();
    return Vec2{float(cell.x) - float(Game().board.Width() - 1) / 2,
                float(Game().board.Height() - 1) / 2 - float(cell.y)} *
           pitch;
}

// Rounds to the nearest cell center. A point beside the board gives a cell outside it, for which
// Board::At returns null.
Cell TileManager::UIToGridPosition(Vec2 position) const
{
    Vec2 fromCorner = (position - GridToUIPosition({})) / Game().gridConfig.Pitch();
    return {int(std::lround(fromCorner.x)), int(std::lround(-fromCorner.y))};
}

Ref<Tile> TileManager::TileOf(int id) const
{
    auto found = _tiles.find(id);
    return found == _tiles.end() ? nullptr : found->second;
}

Ref<Tile> TileManager::Add(const Piece& piece)
{
    Ref<Tile> tile = node.AddTemplate("Assets/QNGame/Bundles/Prefab/Tile.prefab")->Get<Tile>();
    tile->node.position = GridToUIPosition(piece.cell);
    tile->node.scale = float(Game().gridConfig.spritePixelSize) / tile->node.size.x;
    tile->Show(piece);
    return _tiles[piece.id] = tile;
}

// Once out of `_tiles`, the tile is out of reach of ShowPieces, which destroys tiles whose pieces
// are gone. The cell is noted even if the piece has no tile; the result is null then.
Ref<Tile> TileManager::DetachTile(const Piece& piece)
{
    Ref<Tile> tile = TileOf(piece.id);
    _tiles.erase(piece.id);
    _removalCells[piece.id] = piece.cell;
    if (tile)
    {
        tile->node.ReparentInPlace(&node); // as the last child, so it is drawn over the others
        tile->node.MoveTo(GridToUIPosition(piece.cell), 0); // the finger may have dragged it beside its cell
    }
    return tile;
}

void TileManager::ClearAllTiles()
{
    _undoAnimation = {};
    _tiles.clear();
    _removalCells.clear();
    // Searches the nodes instead of `_tiles`, which lacks detached tiles, and both parents, as
    // LiftTiles may have moved some.
    for (const Ref<Node>& parent : {Ref<Node>(node), _tilesTop})
        for (const Ref<Tile>& tile : parent->GetAll<Tile>())
            tile->node.Destroy();
}

// New tiles start at their cells, but existing ones stay where they are. Callers move them, and
// PlayUndo finds the displaced ones by that difference.
std::vector<Ref<Tile>> TileManager::ShowPieces()
{
    std::erase_if(_tiles, [this](const auto& entry) {
        bool isGone = !Game().board.Find(entry.first);
        if (isGone && entry.second)
            entry.second->node.Destroy();
        return isGone;
    });
    std::vector<Ref<Tile>> added;
    for (const Piece* piece : Game().board.Pieces())
    {
        Ref<Tile> tile = TileOf(piece->id);
        if (!tile)
            added.push_back(tile = Add(*piece));
        if (tile->GetPiece() != *piece)
            tile->Show(*piece);
    }
    ProcessAllTileSortOrder();
    return added;
}

void TileManager::ShowBoard()
{
    ShowPieces();
    GenerateLinkSprite();
    for (const Piece* piece : Game().board.Pieces())
    {
        Node& tile = TileOf(piece->id)->node;
        Vec2 home = GridToUIPosition(piece->cell);
        tile.MoveTo(home, tile.position == home ? 0 : 0.15f); // also stops a move to another position
    }
}

// ---- Undo

void TileManager::ShowBoardAfterUndo()
{
    _undoAnimation.Finish(); // the animation of the previous undo
    std::vector<Ref<Tile>> restored = ShowPieces();
    GenerateLinkSprite();
    // A detached tile may share its id with the one that ShowPieces has just created. Those
    // without a current counterpart are left to their own animation.
    for (const Ref<Tile>& tile : node.GetAll<Tile>())
        if (Ref<Tile> current = TileOf(tile->ID()); current && current != tile)
            tile->node.Destroy(); // its removal is still being animated
    _undoAnimation = PlayUndo(std::move(restored));
}

// The pair separates where it had met, then slides back to its cells with all tiles that it had pushed.
Task TileManager::PlayUndo(std::vector<Ref<Tile>> restored)
{
    constexpr float PartSeconds = 0.2f, SlideSeconds = 0.2f;
    std::vector<Ref<Tile>> displaced = restored;
    // Has to run before the restored tiles are placed below: they still stand at their cells, so
    // none is listed twice.
    for (const auto& [id, tile] : _tiles)
        if (tile->node.position != GridToUIPosition(Game().board.Find(id)->cell))
            displaced.push_back(tile);

    Vec2 middle;
    for (const Ref<Tile>& tile : restored)
        middle += RemovalPosition(*tile) / float(restored.size());

    std::vector<Task> separations{Seconds(PartSeconds)};
    for (const Ref<Tile>& tile : restored)
    {
        Vec2 end = RemovalPosition(*tile), way = end - middle;
        float size = float(Game().gridConfig.spritePixelSize);
        // Starts at most half a tile from the middle, so that a pair appears side by side. With a
        // size of 90 and an end 200 away, the factor is 45 / 200 = 0.225; an end 30 away is capped
        // at 1. The lower bound of 1 prevents a division by zero for a lone tile, which is its own
        // middle.
        tile->node.position = middle + way * std::min(size / 2 / std::max(Length(way), 1.f), 1.f);
        tile->node.alpha = 0;
        tile->node.FadeTo(1, PartSeconds / 2);
        separations.push_back(tile->node.MoveTo(end, PartSeconds, OutCubic).Over());
    }
    co_await All(separations);

    // Pieces are looked up only now, because the board may have changed during the wait.
    std::vector<Task> slides;
    for (const Ref<Tile>& tile : displaced)
        if (const Piece* piece = tile ? Game().board.Find(tile->ID()) : nullptr) // else removed again
            slides.push_back(tile->node.MoveTo(GridToUIPosition(piece->cell), SlideSeconds).Over());
    co_await All(slides);
}

// The cell from which the tile was removed. It isn't saved; after a restart, the tile's own cell is used.
Vec2 TileManager::RemovalPosition(const Tile& tile) const
{
    auto found = _removalCells.find(tile.ID());
    return GridToUIPosition(found == _removalCells.end() ? tile.GetPiece().cell : found->second);
}

// Each tile in turn goes to the front, so the last one sorted ends on top. Within a row, left lies
// over right: cells (0, 0), (1, 0) and (0, 1) are drawn as (1, 0), (0, 0), (0, 1).
void TileManager::ProcessAllTileSortOrder()
{
    std::vector<const Piece*> pieces = Game().board.Pieces();
    std::ranges::sort(pieces, {},
                      [](const Piece* piece) { return std::pair(piece->cell.y, -piece->cell.x); });
    for (const Piece* piece : pieces)
        if (Ref<Tile> tile = TileOf(piece->id))
            tile->node.BringToFront();
}

void TileManager::GenerateLinkSprite()
{
    for (const Piece* piece : Game().board.Pieces())
    {
        if (piece->type != TileType::Link)
            continue;
        std::vector<TileDirection> neighbors;
        for (int towards = int(TileDirection::Up); towards <= int(TileDirection::RightDown); ++towards)
        {
            const Piece* other = Game().board.At(piece->cell + OffsetOf(TileDirection(towards)));
            // Compares decoded groups, as `param` can differ within one group: 3 << 59 with eParam
            // 59 and a plain 3 with eParam 0 both mean group 3.
            if (other && other->type == TileType::Link && LinkGroup::Of(*other) == LinkGroup::Of(*piece))
                neighbors.push_back(TileDirection(towards));
        }
        if (Ref<Tile> tile = TileOf(piece->id))
        {
            tile->Show(*piece);
            tile->ShowLinks(neighbors);
        }
    }
}

void TileManager::SetAllTileFrozeActive(bool isFrozen)
{
    for (const auto& [id, tile] : _tiles)
        tile->SetFrozeActive(isFrozen);
}

Task TileManager::PlayAllTileShowAnimation(float pause)
{
    constexpr float RestSeconds = 0.8f;
    _undoAnimation = {};
    ShowPieces();
    const InGameData& game = *GameLogic::Instance().InGameData;
    const AnimationGroup* group =
        ConfigManager::Instance().cardDealingAniGroupConfig.ChooseRandomGroup(game.GameStyle, game.StartPath);
    // Without a group there is no sound, animation or wait.
    if (!group)
        co_return;
    if (!group->dealingSoundName.empty())
        AudioManager::PlaySoundByName(group->dealingSoundName);

    const int width = Game().board.Width(), height = Game().board.Height();
    float longestDelay = 0;
    for (const Piece* piece : Game().board.Pieces())
    {
        const auto [delay, effect] = group->GetTileDelay(width, height, piece->cell);
        longestDelay = std::max(longestDelay, delay);
        Tile& tile = *TileOf(piece->id);
        tile.node.MoveTo(GridToUIPosition(piece->cell), 0); // it may still be returning from a drag
        // Integer division leaves the middle column of an odd width out of the left half: of 5
        // columns, only 0 and 1 pass true.
        tile.PlayShowAnimation(pause + delay, effect, group->baseDuration, DropHeight(),
                               piece->cell.x < width / 2);
    }
    // Waits for the tile that starts last. A pause of 0.5, a duration of 0.4 and a longest delay
    // of 0.6 give 2.3 seconds with the rest.
    co_await Seconds(pause + group->baseDuration + longestDelay + RestSeconds);
    AudioManager::StopSoundByChannel("show_tile");
}

// Tiles that drop from this height above their cells start above the upper edge of the screen.
float TileManager::DropHeight() const
{
    // The bottom row has the longest way. With a height of 1000, tiles of 100 and that row at
    // -300, the drop is 500 + 100 + 300 = 900, so it starts at 600, one tile above the edge.
    const float bottomRow = GridToUIPosition({0, Game().board.Height() - 1}).y;
    return node.Parent()->Area().Size().y / 2 + float(Game().gridConfig.spritePixelSize) - bottomRow;
}

void TileManager::Refuse(const std::vector<const Piece*>& pieces) const
{
    AudioManager::PlaySoundByName("move_fail");
    for (const Piece* piece : pieces)
        TileOf(piece->id)->PlayRejectAnimation();
}

void TileManager::LiftTiles(const std::vector<int>& ids)
{
    for (int id : ids)
        if (Ref<Tile> tile = TileOf(id))
            tile->node.ReparentInPlace(_tilesTop);
    // Reparenting appends each tile as the last child, which would leave them stacked in the order
    // of `ids`.
    ProcessAllTileSortOrder();
}

void TileManager::ResumeAllTiles()
{
    for (const auto& [id, tile] : _tiles)
        if (tile->node.Parent() != Ref<Node>(node))
            tile->node.ReparentInPlace(&node);
    ProcessAllTileSortOrder();
}

// Each bar spans the whole board, so only its position across depends on the cell; the other
// coordinate is 0, the board's center.
void TileManager::ShowLine(Cell cell)
{
    float pitch = Game().gridConfig.Pitch();
    _row->position = {0, GridToUIPosition(cell).y};
    _row->size = {pitch * float(Game().board.Width()), pitch};
    _column->position = {GridToUIPosition(cell).x, 0};
    _column->size = {pitch, pitch * float(Game().board.Height())};
    _row->Show();
    _column->Show();
}

void TileManager::HideLine()
{
    _row->Hide();
    _column->Hide();
}

} // namespace game
