#include "game/board/TileEliminationHandler.h"

#include "framework/App.h"
#include "game/board/TileDragController.h"
#include "game/board/TileManager.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/services/AudioManager.h"
#include "game/services/VibrationManager.h"
#include <algorithm>

namespace game
{

void TileEliminationHandler::Play(Move move)
{
    ShowSlide(move);
    if (std::optional<MoveResult> outcome = Game().board.Play(move))
        PlayRemoval(std::move(*outcome));
}

// Moves the slid tiles from where the finger has dragged them into their new cells.
void TileEliminationHandler::ShowSlide(const Move& move)
{
    const Piece* tile = Game().board.Find(move.tile);
    if (!tile || !move.distance)
        return;
    for (const Piece* piece : Game().board.FindSlide(*tile, move.direction).pieces)
        Game().Tiles().TileOf(piece->id)->node.MoveTo(
            Game().Tiles().GridToUIPosition(piece->cell + OffsetOf(move.direction) * move.distance), 0.05f);
}

Task TileEliminationHandler::PlayRemoval(MoveResult outcome)
{
    TileManager& tiles = Game().Tiles();
    GameLogic& logic = GameLogic::Instance();
    Vec2 place =
        Lerp(tiles.GridToUIPosition(outcome.tile.cell), tiles.GridToUIPosition(outcome.partner.cell), 0.5f);
    Ref<Tile> one = tiles.DetachTile(outcome.tile), other = tiles.DetachTile(outcome.partner);
    ShowUncovered(outcome.uncovered);
    one->node.BringToFront();
    other->node.BringToFront();

    int praise = logic.RecordMove(outcome);
    logic.SaveGameData();
    EAfterMove follow = CheckBoard(!outcome.magicSteps.empty());
    if (follow == EAfterMove::StageClear || follow == EAfterMove::GameOver)
        praise = 0; // the end of a stage has words of its own

    float effect =
        std::max(FuncOf(outcome.tile.type).playDelayTime, FuncOf(outcome.partner.type).playDelayTime);
    one->PlayEliminateEffect();
    other->PlayEliminateEffect();
    if (effect > 0)
        co_await Seconds(effect);
    co_await FlyTogether(one, other);

    logic.ShowRemoveTileScoreUI(outcome.length, praise, place);
    AudioManager::PlayPairSound();
    VibrationManager::PlayEliminateTileVibration();
    App::Event->DispatchEvent(EventDefines::OnTileDestroy, one->node.WorldPosition(),
                              other->node.WorldPosition());
    one->node.Destroy();
    other->node.Destroy();

    if (!outcome.magicSteps.empty())
    {
        App::Event->DispatchEvent(EventDefines::OnTileDirectionAnimation, node.ToWorld(place),
                                  TileDirection(outcome.tile.param));
        co_await ProcessMagicMove(outcome.magicSteps);
    }
    if (follow == EAfterMove::EnableInput || follow == EAfterMove::GameOver)
        co_await Seconds(0.2f);
    ProcessStageEnd(follow);
}

// Both tiles pull back, then fly towards each other and meet halfway. Adjacent tiles stay where they are.
Task TileEliminationHandler::FlyTogether(Ref<Tile> one, Ref<Tile> other)
{
    constexpr float DrawBackSeconds = 0.075f, FlySeconds = 0.067f;
    Vec2 from = one->node.position, to = other->node.position;
    float apart = Length(from - to), size = float(Game().gridConfig.spritePixelSize);
    if (apart < Game().gridConfig.Pitch() * 1.5f)
        co_return;

    Vec2 outwards = (from - to) / apart, middle = Lerp(from, to, 0.5f);
    App::Event->DispatchEvent(EventDefines::OnTileConnected, one, other, DrawBackSeconds + FlySeconds,
                              DrawBackSeconds);
    co_await All(one->node.MoveTo(from + outwards * (size * 0.3f), DrawBackSeconds),
                 other->node.MoveTo(to - outwards * (size * 0.3f), DrawBackSeconds));
    co_await All(one->node.MoveTo(middle + outwards * (size * 0.5f), FlySeconds, InQuad),
                 other->node.MoveTo(middle - outwards * (size * 0.5f), FlySeconds, InQuad));
}

void TileEliminationHandler::ShowUncovered(const std::vector<Piece>& pieces)
{
    for (const Piece& piece : pieces)
        Game().Tiles().Add(piece)->ProcessEnterEffect();
    Game().Tiles().ProcessAllTileSortOrder();
}

TileEliminationHandler::EAfterMove TileEliminationHandler::CheckBoard(bool isMoving)
{
    if (!isMoving)
        Game().Tiles().GenerateLinkSprite();
    EAfterMove follow = Game().board.GetTileCount() == 0     ? EAfterMove::StageClear
                        : Game().board.CheckLeftCount() == 0 ? EAfterMove::GameOver
                        : isMoving                           ? EAfterMove::EnableInput
                                                             : EAfterMove::Nothing;
    Game().isTileAction = follow != EAfterMove::Nothing;
    return follow;
}

Task TileEliminationHandler::ProcessMagicMove(std::vector<MoveResult::Step> steps)
{
    co_await Seconds(0.1f);
    std::vector<Task> moves;
    for (const MoveResult::Step& step : steps)
        if (Ref<Tile> tile = Game().Tiles().TileOf(step.id))
            moves.push_back(tile->node.MoveTo(Game().Tiles().GridToUIPosition(step.to), 0.3f));
    co_await All(moves);
    Game().Tiles().ShowBoard();
}

void TileEliminationHandler::ProcessStageEnd(EAfterMove follow)
{
    GameLogic& logic = GameLogic::Instance();
    switch (follow)
    {
    case EAfterMove::StageClear:
        LogKit::I("Normal Process Stage Complete");
        return logic.ProcessStageClear();
    case EAfterMove::GameOver:
        LogKit::I("剩余可消除数量: " + ToText(Game().board.CheckLeftCount()));
        LogKit::I("当前生涯结束！");
        return logic.ProcessCareerOver();
    case EAfterMove::EnableInput:
        Game().isTileAction = false;
        break;
    case EAfterMove::Nothing: // may have made the next move already
        break;
    }
    if (!Game().isTileAction && !Game().Drag().IsDragging() && !Game().IsInMask())
        logic.TryEnterPropClickGuide(PropConfig::PropType::Undo);
}

void TileEliminationHandler::Hammer(int id)
{
    PlayHammer(Game().board.Hammer(id));
}

Task TileEliminationHandler::PlayHammer(HammerResult outcome)
{
    constexpr float StrikeSeconds = 0.4f;
    EAfterMove follow = CheckBoard(true);
    std::vector<Ref<Tile>> gone, reduced;
    for (const Piece& piece : outcome.removed)
        gone.push_back(Game().Tiles().DetachTile(piece));
    for (const Piece& piece : outcome.reduced)
        reduced.push_back(Game().Tiles().DetachTile(piece));
    App::Event->DispatchEvent(EventDefines::OnTileHammerDestroy, gone, reduced);
    co_await Seconds(StrikeSeconds);

    for (const std::vector<Ref<Tile>>& tiles : {gone, reduced})
        for (const Ref<Tile>& tile : tiles)
            tile->node.Destroy();
    ShowUncovered(outcome.uncovered);
    if (!outcome.magicSteps.empty())
        co_await ProcessMagicMove(outcome.magicSteps);
    Game().Tiles().ShowBoard();
    co_await Seconds(0.2f);
    ProcessStageEnd(follow);
}

} // namespace game
