/*
 * Carries out a move or a hammer strike in two stages: the board changes at once and returns a
 * result, then a coroutine animates that result. CheckBoard runs before the first wait and decides
 * what ProcessStageEnd does after the last one; in between, Game().isTileAction stays set unless
 * the next move may begin right away. PlayRemoval and PlayHammer both follow this pattern and
 * share ShowUncovered and ProcessMagicMove for tiles that appear or shift as a consequence.
 */
#include "game/board/TileEliminationHandler.h"

#include "framework/App.h"
#include "game/board/TileDragController.h"
#include "game/board/TileManager.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/services/AudioManager.h"
#include "game/services/VibrationManager.h"

namespace game
{

void TileEliminationHandler::Play(Move move)
{
    // Must precede board.Play, because it asks the board for the slide from the old cells.
    ShowSlide(move);
    if (std::optional<MoveResult> result = Game().board.Play(move))
        PlayRemoval(std::move(*result));
}

// Puts the slid tiles from where the finger has dragged them into their new cells.
void TileEliminationHandler::ShowSlide(const Move& move)
{
    const Piece* tile = Game().board.Find(move.tile);
    if (!tile || !move.distance)
        return;
    for (const Piece* piece : Game().board.FindSlide(*tile, move.direction).pieces)
        Game().Tiles().TileOf(piece->id)->node.MoveTo(
            Game().Tiles().GridToUIPosition(piece->cell + OffsetOf(move.direction) * move.distance), 0);
}

Task TileEliminationHandler::PlayRemoval(MoveResult result)
{
    TileManager& tiles = Game().Tiles();
    GameLogic& logic = GameLogic::Instance();
    Vec2 middle =
        Lerp(tiles.GridToUIPosition(result.tile.cell), tiles.GridToUIPosition(result.partner.cell), 0.5f);
    Ref<Tile> one = tiles.DetachTile(result.tile), other = tiles.DetachTile(result.partner);
    // Added before the pair is brought to the front, so that the pair flies above the uncovered
    // tiles.
    ShowUncovered(result.uncovered);
    one->node.BringToFront();
    other->node.BringToFront();

    // The move is recorded, saved and judged before the first wait, so the saved game doesn't
    // depend on the animation finishing.
    int praise = logic.RecordMove(result);
    logic.SaveGameData();
    EAfterMove next = CheckBoard(!result.magicSteps.empty());
    if (next == EAfterMove::StageClear)
        praise = 0; // a cleared stage has words of its own

    co_await All(one->PlayEliminateEffect(), other->PlayEliminateEffect());
    // This timer starts now but is awaited after the flight. A flight takes 0.075 + 0.067 = 0.142
    // seconds, which leaves 0.058 to wait; adjacent tiles don't fly and wait the full 0.2.
    const Task rest = Seconds(0.2f); // the time until the next step includes the flight
    co_await FlyTogether(one, other);

    logic.ShowRemoveTileScoreUI(result.length, praise, middle);
    AudioManager::PlaySoundByName("eliminate_tile");
    VibrationManager::PlayEliminateTileVibration();
    App::Event->DispatchEvent(EventDefines::OnTileDestroy, one->node.WorldPosition(),
                              other->node.WorldPosition());
    one->node.Destroy();
    other->node.Destroy();

    // param holds the direction as a number; 0 sends no event.
    if (result.tile.type == TileType::MagicMove && result.tile.param)
        App::Event->DispatchEvent(EventDefines::OnTileDirectionAnimation, node.ToWorld(middle),
                                  TileDirection(result.tile.param));
    co_await rest;
    if (!result.magicSteps.empty())
        co_await ProcessMagicMove(result.magicSteps);
    ProcessStageEnd(next);
}

// Both tiles pull back, then fly towards each other and meet halfway. Adjacent tiles stay where they are.
Task TileEliminationHandler::FlyTogether(Ref<Tile> one, Ref<Tile> other)
{
    constexpr float DrawBackSeconds = 0.075f, FlySeconds = 0.067f;
    Vec2 from = one->node.position, to = other->node.position;
    float apart = Length(from - to), size = float(Game().gridConfig.spritePixelSize);
    // Neighbours are one pitch apart and return here, while a gap of one cell makes it two. This
    // also keeps the division by `apart` below away from zero.
    if (apart < Game().gridConfig.Pitch() * 1.5f)
        co_return;

    Vec2 outwards = (from - to) / apart, middle = Lerp(from, to, 0.5f);
    App::Event->DispatchEvent(EventDefines::OnTileConnected, one, other, DrawBackSeconds + FlySeconds,
                              DrawBackSeconds);
    // With tiles of size 100 at x = 0 and x = 300, `outwards` is (-1, 0) for the first. They pull
    // back to -30 and 330, then stop at 100 and 200, where their edges touch at the middle, 150.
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
    // The empty board is tested first: it has no pairs left either and would otherwise count as
    // game over.
    EAfterMove next = Game().board.GetTileCount() == 0     ? EAfterMove::StageClear
                      : Game().board.CheckLeftCount() == 0 ? EAfterMove::GameOver
                      : isMoving                           ? EAfterMove::EnableInput
                                                           : EAfterMove::Nothing;
    Game().isTileAction = next != EAfterMove::Nothing;
    return next;
}

Task TileEliminationHandler::ProcessMagicMove(std::vector<MoveResult::Step> steps)
{
    // The tiles all move at the same time. The pause is 0.05 seconds longer than their moves, so
    // ShowBoard runs once they have arrived.
    for (const MoveResult::Step& step : steps)
        if (Ref<Tile> tile = Game().Tiles().TileOf(step.id))
            tile->node.MoveTo(Game().Tiles().GridToUIPosition(step.to), 0.3f);
    co_await Seconds(0.35f);
    Game().Tiles().ShowBoard();
}

void TileEliminationHandler::ProcessStageEnd(EAfterMove next)
{
    GameLogic& logic = GameLogic::Instance();
    switch (next)
    {
    case EAfterMove::StageClear:
        LogKit::I("Normal Process Stage Complete");
        return logic.ProcessStageClear();
    case EAfterMove::GameOver:
        LogKit::I("剩余可消除数量: " + ToText(Game().board.CheckLeftCount()));
        LogKit::I("当前生涯结束！");
        return logic.ProcessCareerOver();
    case EAfterMove::EnableInput:
        // The case Nothing must not do this: a newer move may have set the flag, and input would
        // return in the middle of its animation.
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
    // The strike is applied before PlayHammer starts, so CheckBoard there already judges the
    // changed board.
    PlayHammer(Game().board.Hammer(id));
}

Task TileEliminationHandler::PlayHammer(HammerResult result)
{
    // With true the result is never Nothing, so input stays off for the whole strike.
    EAfterMove next = CheckBoard(true);
    std::vector<Ref<Tile>> removed, reduced;
    for (const Piece& piece : result.removed)
        removed.push_back(Game().Tiles().DetachTile(piece));
    for (const Piece& piece : result.reduced)
        reduced.push_back(Game().Tiles().DetachTile(piece));
    App::Event->DispatchEvent(EventDefines::OnTileHammerDestroy, removed, reduced);
    co_await Seconds(StrikeSeconds);

    for (const std::vector<Ref<Tile>>& tiles : {removed, reduced})
        for (const Ref<Tile>& tile : tiles)
            tile->node.Destroy();
    // The lowered pieces get new tiles, only after the old ones have been destroyed.
    for (const Piece& piece : result.lowered)
        Game().Tiles().Add(piece);
    ShowUncovered(result.uncovered);
    if (!result.magicSteps.empty())
        co_await ProcessMagicMove(result.magicSteps);
    // Without magic steps, this is the strike's only call of ShowBoard.
    Game().Tiles().ShowBoard();
    ProcessStageEnd(next);
}

} // namespace game
