#include "game/board/TileManager.h"

#include "game/board/ConfigManager.h"
#include "game/board/rules/LinkGroup.h"
#include "game/flow/GameLogic.h"
#include "game/services/AudioManager.h"
#include <algorithm>
#include <cmath>

namespace game
{

Vec2 TileManager::GridToUIPosition(Cell cell) const
{
    float pitch = node.Get<GameManager>()->gridConfig.Pitch();
    return Vec2{float(cell.x) - float(Pieces().Width() - 1) / 2,
                float(Pieces().Height() - 1) / 2 - float(cell.y)} *
           pitch;
}

Cell TileManager::UIToGridPosition(Vec2 position) const
{
    Vec2 fromCorner = (position - GridToUIPosition({})) / node.Get<GameManager>()->gridConfig.Pitch();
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
    tile->node.scale = float(node.Get<GameManager>()->gridConfig.spritePixelSize) / tile->node.size.x;
    tile->Show(piece);
    return _tiles[piece.id] = tile;
}

Ref<Tile> TileManager::Dismiss(int id)
{
    Ref<Tile> tile = TileOf(id);
    _tiles.erase(id);
    if (tile)
        tile->node.LiftInto(&node); // last, so that it lies over the others
    return tile;
}

void TileManager::ClearAllTiles()
{
    _tiles.clear();
    for (const Ref<Node>& parent : {Ref<Node>(node), _tilesTop})
        for (const Ref<Tile>& tile : parent->GetAll<Tile>())
            tile->node.Destroy();
}

void TileManager::ShowBoard()
{
    std::erase_if(_tiles, [this](const auto& entry) {
        bool isGone = !Pieces().Find(entry.first);
        if (isGone && entry.second)
            entry.second->node.Destroy();
        return isGone;
    });
    for (const Piece* piece : Pieces().Pieces())
    {
        Ref<Tile> tile = TileOf(piece->id);
        if (!tile)
            tile = Add(*piece);
        if (tile->GetPiece() != *piece)
            tile->Show(*piece);
        if (Vec2 home = GridToUIPosition(piece->cell); tile->node.position != home)
            tile->node.MoveTo(home, 0.15f);
    }
    ProcessAllTileSortOrder();
    GenerateLinkSprite();
}

void TileManager::ProcessAllTileSortOrder()
{
    std::vector<const Piece*> pieces = Pieces().Pieces();
    std::ranges::sort(pieces, {},
                      [](const Piece* piece) { return std::pair(piece->cell.y, -piece->cell.x); });
    for (const Piece* piece : pieces)
        if (Ref<Tile> tile = TileOf(piece->id))
            tile->node.ToFront();
}

void TileManager::GenerateLinkSprite()
{
    for (const Piece* piece : Pieces().Pieces())
    {
        if (piece->type != TileType::Link)
            continue;
        std::vector<TileDirection> neighbours;
        for (int towards = int(TileDirection::Up); towards <= int(TileDirection::RightDown); ++towards)
        {
            const Piece* other = Pieces().At(piece->cell + StepTo(TileDirection(towards)));
            if (other && other->type == TileType::Link && LinkGroup::Of(*other) == LinkGroup::Of(*piece))
                neighbours.push_back(TileDirection(towards));
        }
        if (Ref<Tile> tile = TileOf(piece->id))
        {
            tile->Show(*piece);
            tile->ShowLinks(neighbours);
        }
    }
}

void TileManager::SetAllTileFrozeActive(bool isFrozen)
{
    for (const auto& [id, tile] : _tiles)
        tile->SetFrozeActive(isFrozen);
}

Task TileManager::PlayAllTileShowAnimation()
{
    const InGameData& game = *GameLogic::Instance().InGameData;
    const AnimationGroup* group =
        ConfigManager::Instance().cardDealingAniGroupConfig.ChooseRandomGroup(game.GameStyle, game.StartPath);
    if (!group)
        co_return;
    if (!group->dealingSoundName.empty())
        AudioManager::PlaySoundByName(group->dealingSoundName);

    std::vector<Task> comings;
    Vec2 above{0, node.Area().Size().y};
    for (const Piece* piece : Pieces().Pieces())
        comings.push_back(TileOf(piece->id)->PlayShowAnimation(
            group->DelayOf(piece->cell, Pieces().Width(), Pieces().Height()), group->dealInEffectType,
            group->baseDuration, above, piece->cell.x < Pieces().Width() / 2));
    std::string sound = group->dealingSoundName;
    co_await All(comings);
    AudioManager::StopSoundByChannel(sound);
}

void TileManager::LiftTiles(const std::vector<int>& ids)
{
    for (int id : ids)
        if (Ref<Tile> tile = TileOf(id))
            tile->node.LiftInto(_tilesTop);
    ProcessAllTileSortOrder();
}

void TileManager::ResumeAllTiles()
{
    for (const auto& [id, tile] : _tiles)
        if (tile->node.Parent() != Ref<Node>(node))
            tile->node.LiftInto(&node);
    ProcessAllTileSortOrder();
}

void TileManager::ShowLine(Cell cell)
{
    float pitch = node.Get<GameManager>()->gridConfig.Pitch();
    _row->position = {0, GridToUIPosition(cell).y};
    _row->size = {pitch * float(Pieces().Width()), pitch};
    _column->position = {GridToUIPosition(cell).x, 0};
    _column->size = {pitch, pitch * float(Pieces().Height())};
    _row->Show();
    _column->Show();
}

void TileManager::HideLine()
{
    _row->Hide();
    _column->Hide();
}

} // namespace game
