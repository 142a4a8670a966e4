/*
 * Runs a stage on the board, from loading to the popups after the deal, and manages the modes for
 * hints, hammer, multi-select and prop guide. StartGameAsync stops what is left of the previous
 * stage, takes a restored or new `board`, deals its tiles and lets ProcessAnimationEnd choose what
 * to show. The modes share `_mode` and `_modeStart`: Enter ends the previous mode before it sets
 * the next, and Leave makes an exit method undo only its own mode. Hints and props also depend on
 * GameLogic's IsGameActive, which DealIn turns on once the tiles are in place.
 */
#include "game/board/GameManager.h"

#include "engine/tasks/Clock.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "framework/utility/Time.h"
#include "game/board/ConfigManager.h"
#include "game/board/TileDragController.h"
#include "game/board/TileEliminationHandler.h"
#include "game/board/TileGenerator.h"
#include "game/board/TileHighlightController.h"
#include "game/board/TileManager.h"
#include "game/board/TileSprites.h"
#include "game/flow/DEZIroReduvav.h"
#include "game/flow/GameLogic.h"
#include "game/flow/LaunchState.h"
#include "game/flow/PermissionManager.h"
#include "game/flow/RatingManager.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/journey/JourneyItemUnlockView.h"
#include "game/services/AudioManager.h"

namespace game
{

using namespace EventDefines;

GameManager::GameManager()
{
    Instance = this;
}

TileManager& GameManager::Tiles() const
{
    return *node.Get<TileManager>();
}

TileDragController& GameManager::Drag() const
{
    return *node.Get<TileDragController>();
}

TileEliminationHandler& GameManager::Elimination() const
{
    return *node.Get<TileEliminationHandler>();
}

TileHighlightController& GameManager::Highlight() const
{
    return *node.Get<TileHighlightController>();
}

void GameManager::OnStart()
{
    // The event starts further stages; the one that is current now is started directly below.
    App::Event->AddEvent(OnStageStart, this,
                         [this](bool hasRestore) { _start = StartGameAsync(hasRestore); });
    const auto& game = GameLogic::Instance().InGameData;
    // Only a continued game looks for a saved board.
    _start = StartGameAsync(game && game->StartPath == EStartPath::Continue);
}

// Placement name of the interstitial ad before a stage.
static std::string SceneOf(const InGameData& game)
{
    return game.GameStyle == ENumGameStyle::Classic ? "next_stage"
           : game.StartPath == EStartPath::Retry    ? "level_retry"
           : game.StartPath == EStartPath::Refresh  ? "level_refresh"
                                                    : "level_start";
}

// Notes where the level of a new board comes from, and resets what the game counts for each stage.
static void BeginStage(InGameData& game, const TileGenerator::Stage& stage)
{
    game.Mode = stage.mode;
    game.StageName = stage.name;
    game.StagePoolName = stage.poolName;
    game.ConfigVersion = stage.configVersion;
    GameLogic::LogicOf(game.GameStyle).PrepareStage(game);
    game.ResetStageData();
}

// Updates the labels above the board and the props below it.
static void ShowStage(const InGameData& game)
{
    App::Event->DispatchEvent(OnStageChange, game.Stage);
    App::Event->DispatchEvent(OnScoreChange, game.Score);
    GameLogic::Instance().ShowTopScore();
    for (const Event<>& change : {OnHintChange, OnHammerChange, OnUndoChange, OnShuffleChange})
        App::Event->DispatchEvent(change);
}

Task GameManager::StartGameAsync(bool hasRestore)
{
    // Keeps the game alive across the waits, even if GameLogic gets another one meanwhile.
    std::shared_ptr<InGameData> game = GameLogic::Instance().InGameData;
    if (!game)
    {
        LogKit::E("StartGame Error!! InGameData is null!!");
        co_return;
    }
    // Has to come before ClearAllTiles: leaving multi-select still accesses the tiles of the old
    // board.
    StopEverything();
    PlayerData::Instance().RefreshDailyFreeAdToday();
    GameStyleLogic& style = GameLogic::LogicOf(game->GameStyle);
    // Generated for a restored game too, as `gridConfig` comes from it and its board is the
    // fallback.
    auto stage = co_await style.GenerateStage(*game);

    co_await TileSprites::Instance().PrepareForBoard();
    // While this coroutine waited, the game may have ended or been replaced; going on would
    // overwrite the board of the new one.
    if (!GameLogic::Instance().IsRunning(game))
        co_return;
    if (!stage)
        co_return AbortGame(*game);
    // Set before TryRestoreBoard, which creates its board in this size.
    gridConfig = stage->grid;
    // BeginStage is skipped for a restored board, because it would reset the counts of a stage
    // that is already under way.
    if (!hasRestore || !TryRestoreBoard(*game))
    {
        board = stage->board;
        BeginStage(*game, *stage);
    }
    game->CalculateStageStart();
    App::Event->DispatchEvent(OnLoadGridBackground);
    Tiles().ClearAllTiles();

    if (!style.IsTutorial())
        StatisticsManager::LogGameLevelStart(*game);
    GameLogic::Instance().SaveGameData();
    ShowStage(*game);

    if (game->Stage != 1 && !style.IsTutorial())
        co_await DEZIroReduvav::Instance().ShowInterstitialAd(SceneOf(*game));
    LogKit::I("GameManager.PlayRefreshAnimation");
    GameLogic::Instance().StartStageTimer();
    co_await DealIn(style.ShowStageIntro(*game));
    ProcessAnimationEnd(*game);
}

// Ends the game because its level can no longer be loaded, although it could when the game was created.
void GameManager::AbortGame(const InGameData& game)
{
    LogKit::E(Format("StartGame Error!! Journey level data is null, stage={0}", game.Stage));
    GameLogic::Instance().EndGame(EEndPath::Success);
    App::ChangeProcedure<LaunchState>({.mode = EMainBarMode::Journey});
}

// Ends what still runs from the previous stage: modes, hints, drags, animations.
void GameManager::StopEverything()
{
    GameLogic::Instance().Halt();
    ExitAllModes();
    Drag().ResetDragData();
    Elimination().StopTasks();
    isTileAction = false;
}

// Returns why a restored board can't be played; empty if it can.
static std::string FaultOf(const Board& board, bool hasResult)
{
    const size_t faceCount = ConfigManager::Instance().CurrentTileStyle().spriteNames.size();
    // The cast makes negative faces huge, so these count as unknown as well.
    auto isUnknown = [&](int face) { return size_t(face) >= faceCount; };
    if (std::ranges::any_of(board.Pieces(), isUnknown, &Piece::face) ||
        std::ranges::any_of(board.LayeredDeck(), isUnknown))
        return "unknown tile face";
    // A board without removable tiles is accepted if the stage has a result, which
    // ProcessAnimationEnd can then show.
    return board.GetTileCount() == 0 && !hasResult ? "no removable tile" : "";
}

bool GameManager::TryRestoreBoard(const InGameData& game)
{
    const char* key = GameLogic::LogicOf(game.GameStyle).Keys()->board;
    std::string text = App::LocalStorage->GetData(key, "");
    if (text.empty()) // no saved board: the stage was never started
    {
        LogKit::W(std::string("[GridSystem] 未找到保存的网格数据，键名：") + key);
        return false;
    }
    GridSaveData saved;
    std::string fault = FromJson(text, saved).error;
    // Built apart from `board`, which stays untouched if a step fails.
    Board restored(gridConfig.gridWidth, gridConfig.gridHeight);
    // A different size is only logged: the board keeps the size from the config, and Restore
    // decides whether the saved data is usable.
    if (fault.empty() && (saved.gridWidth != restored.Width() || saved.gridHeight != restored.Height()))
        LogKit::W(Format("[GridSystem] 保存数据的网格尺寸({0}x{1})与当前配置({2}x{3})不匹配", saved.gridWidth,
                         saved.gridHeight, restored.Width(), restored.Height()));
    if (fault.empty())
        fault = restored.Restore(saved);
    if (fault.empty())
        fault = FaultOf(restored, GameLogic::LogicOf(game.GameStyle).HasResult());
    if (!fault.empty())
    {
        LogKit::E("[TileGenerator] 重建方块失败：" + fault);
        return false;
    }
    board = std::move(restored);
    LogKit::I(
        Format("[GridSystem] 网格数据已加载：{0}个方块，保存时间：{1}", saved.tiles.size(), saved.saveTime));
    return true;
}

std::string GameManager::Save() const
{
    GridSaveData data = board.Save();
    data.saveTime = Clock::FormatDate("%Y-%m-%d %H:%M:%S", Utility::Time::Now());
    LogKit::I(Format("[GridSystem] 网格数据已保存：{0}个方块，时间：{1}", data.tiles.size(), data.saveTime));
    return ToJson(data, true);
}

void GameManager::DebugClearTiles()
{
    StopEverything();
    // Comes after StopEverything, which resets it. While it is set, CanUseProps returns false, so
    // props stay blocked on the empty board.
    isTileAction = true;
    board = Board(board.Width(), board.Height());
    Tiles().ClearAllTiles();
}

// Shows the tiles of the board one after the other, then enables input.
Task GameManager::DealIn(float pause)
{
    co_await Tiles().PlayAllTileShowAnimation(pause);
    GameLogic::Instance().IsGameActive = true;
}

// Runs when all tiles are dealt. Shows at most one popup, unlock message or prop guide.
void GameManager::ProcessAnimationEnd(const InGameData& game)
{
    Tiles().GenerateLinkSprite();
    GameStyleLogic& style = GameLogic::LogicOf(game.GameStyle);
    if (style.IsTutorial())
        return;
    // A stage that was saved with a result shows it here and isn't played on.
    if (style.ShowResult())
        return GameLogic::Instance().Halt();
    if (board.CheckLeftCount() == 0) // saved without moves left
        return GameLogic::Instance().ProcessCareerOver();
    // The order is the priority: a call that returns true ends the method, so the later ones don't
    // even run.
    if (style.ShowUnlock() || RatingManager::Instance().ShowRating() || style.ShowNewTileIntro())
        return;
    if (auto prop = PlayerData::Instance().CheckItemUnlockStatus())
        return void(App::UI->OpenAsync<JourneyItemUnlockView>({.prop = *prop}));
    // The first prop whose guide starts ends the search, so one deal opens at most one guide, with
    // Hint before Undo, Hammer and Shuffle.
    for (PropConfig::PropType type : {PropConfig::PropType::Hint, PropConfig::PropType::Undo,
                                      PropConfig::PropType::Hammer, PropConfig::PropType::Shuffle})
        if (GameLogic::Instance().TryEnterPropClickGuide(type))
            return;
    PermissionManager::Instance().CheckNotificationPermission();
}

// ---- Modes

void GameManager::Enter(EBoardMode mode)
{
    Highlight().ClearHighlight();
    // Ends the old mode while `_mode` still names it, as Leave compares with it.
    ExitAllModes();
    _mode = mode;
    _modeStart = Clock::Game();
}

// Also stops free hints, which have no mode.
void GameManager::ExitAllModes()
{
    ExitMultiSelectMode();
    ExitHammerMode();
    ExitPropClickGuideStage();
    StopHint();
}

bool GameManager::Leave(EBoardMode mode)
{
    if (_mode != mode)
        return false;
    // Cleared before the caller undoes the effects of the mode, so an exit called again from one
    // of its events does nothing.
    _mode = EBoardMode::None;
    return true;
}

std::vector<int> GameManager::EliminableTiles() const
{
    std::vector<int> ids;
    for (const Piece* piece : board.Pieces())
        if (FuncOf(piece->type).canEliminate)
            ids.push_back(piece->id);
    return ids;
}

void GameManager::EnterMultiSelectMode(std::vector<Move> moves)
{
    if (moves.empty())
        return;
    // Enter may run ExitMultiSelectMode, which empties `_multiSelectMoves`, so the new moves are
    // stored only afterwards.
    Enter(EBoardMode::MultiSelect);
    _multiSelectMoves = std::move(moves);
    App::Event->DispatchEvent(OnSelectMaskChange, true, false);
    App::Event->DispatchEvent(OnMultiSelectTipShow, true);

    // All moves must start from the same tile, since only that of the first is selected and
    // lifted. Moves of tile 5 to partners 8 and 12 lift 5, 8 and 12.
    std::vector<int> ids{_multiSelectMoves[0].tile};
    Tiles().TileOf(_multiSelectMoves[0].tile)->SetSelected(true);
    for (const Move& move : _multiSelectMoves)
    {
        ids.push_back(move.partner);
        Tiles().TileOf(move.partner)->SetHighlight(ETileHighlightState::MultiSelect, true);
    }
    Tiles().LiftTiles(ids);
}

void GameManager::CancelMultiSelectMode()
{
    if (!IsMultipleSelectMode())
        return; // a second tap while the mask fades
    ExitMultiSelectMode();
    AudioManager::PlaySoundByName("move_fail");
}

void GameManager::ExitMultiSelectMode()
{
    if (!Leave(EBoardMode::MultiSelect))
        return;
    // Has to precede the loop, whose `exchange` empties the list.
    Tiles().TileOf(_multiSelectMoves[0].tile)->SetSelected(false);
    for (const Move& move : std::exchange(_multiSelectMoves, {}))
        Tiles().TileOf(move.partner)->SetHighlight(ETileHighlightState::MultiSelect, false);
    App::Event->DispatchEvent(OnSelectMaskChange, false, false);
    App::Event->DispatchEvent(OnMultiSelectTipShow, false);
    Tiles().ResumeAllTiles();
    Drag().ReturnTiles();
}

void GameManager::EnterHammerMode(bool mustStrike, std::vector<int> targets)
{
    Enter(EBoardMode::Hammer);
    _mustStrike = mustStrike;
    _hammerTargets = std::move(targets);
    App::Event->DispatchEvent(OnHammerModeChange, true);
    App::Event->DispatchEvent(OnHammerCancelInteractableChange, !mustStrike);
    // Lifts the same pieces that CanHammer accepts; the two choices have to stay alike.
    Tiles().LiftTiles(HasHammerTargets() ? _hammerTargets : EliminableTiles());
}

bool GameManager::CanHammer(const Piece& piece) const
{
    return HasHammerTargets() ? std::ranges::count(_hammerTargets, piece.id) > 0
                              : FuncOf(piece.type).canEliminate;
}

bool GameManager::IsHammerReady() const
{
    // A mandatory strike is ready only half a second after the mode began: entered at 10.0, from
    // 10.5 on. Otherwise the hammer is ready at once.
    constexpr double NewSeconds = 0.5;
    return !_mustStrike || Clock::Game() - _modeStart >= NewSeconds;
}

void GameManager::CancelHammerMode()
{
    // Only cancelling is refused; ExitHammerMode still ends a mandatory strike when another mode
    // or stage begins.
    if (!_mustStrike)
        ExitHammerMode();
}

void GameManager::ExitHammerMode()
{
    if (!Leave(EBoardMode::Hammer))
        return;
    App::Event->DispatchEvent(OnHammerModeChange, false);
    App::Event->DispatchEvent(OnHammerCancelInteractableChange, true);
    Tiles().ResumeAllTiles();
}

void GameManager::ShowHint(bool isFree)
{
    constexpr int MaxHintCycleCount = 5;
    if (!GameLogic::Instance().IsGameActive)
        return LogKit::W("[提醒功能] 游戏未激活，无法使用提醒功能");
    if (IsMultipleSelectMode())
        return LogKit::W("[提醒功能] 当前处于多选模式，无法使用提醒功能");
    // A free hint asks for one move and changes neither the mode nor the height of tiles; other
    // hints ask for 5.
    if (!isFree)
    {
        Enter(EBoardMode::Hint);
        App::Event->DispatchEvent(OnHintStageChange, true);
        Tiles().LiftTiles(EliminableTiles());
    }
    Highlight().ShowHint(board.FindMoves(isFree ? 1 : MaxHintCycleCount), !isFree);
}

void GameManager::CancelHint()
{
    constexpr double NewSeconds = 0.8;
    // Cancelling is ignored during the first 0.8 seconds: for a hint begun at 20.0, a call at 20.5
    // does nothing and one at 21.0 stops it.
    if (Clock::Game() - _modeStart >= NewSeconds)
        StopHint();
}

void GameManager::StopHint()
{
    // Comes before the mode check, which would return early for a free hint.
    if (Highlight().IsHinting())
        Highlight().StopHintAnimation();
    if (!Leave(EBoardMode::Hint))
        return;
    App::Event->DispatchEvent(OnHintStageChange, false);
    Tiles().ResumeAllTiles();
}

void GameManager::EnterPropClickGuideStage(PropConfig::PropType type)
{
    if (IsPropClickGuideStage())
        return;
    Enter(EBoardMode::PropGuide);
    _guidedProp = type;
    App::Event->DispatchEvent(OnPropClickGuideShow, type);
}

void GameManager::ExitPropClickGuideStage()
{
    if (Leave(EBoardMode::PropGuide))
        App::Event->DispatchEvent(OnPropClickGuideClose);
}

// ---- Props

// Not while tiles move on their own, as that may end the stage, nor while the player drags a tile.
bool GameManager::CanUseProps() const
{
    // Hint and PropGuide are not excluded, so a prop can be used during a hint or while a guide is
    // shown.
    return GameLogic::Instance().IsGameActive && !isTileAction && _mode != EBoardMode::MultiSelect &&
           _mode != EBoardMode::Hammer && !Drag().IsDragging();
}

bool GameManager::CanShuffle() const
{
    const auto& game = GameLogic::Instance().InGameData;
    // While a guide is for one prop, shuffling is possible only if that prop is Shuffle.
    bool isForAnother = IsPropClickGuideStage() && _guidedProp != PropConfig::PropType::Shuffle;
    return game && game->GameStyle == ENumGameStyle::Classic && CanUseProps() && !isForAnother;
}

void GameManager::Shuffle(Board shuffled)
{
    // Stopped while `board` still has the tiles that the hint refers to.
    StopHint();
    board = std::move(shuffled);
    // Blocks hints and props until DealIn turns it on again.
    GameLogic::Instance().IsGameActive = false;
    // Without ProcessAnimationEnd, a shuffle isn't followed by the popups and guides of a new
    // stage.
    _start = DealIn(0);
}

} // namespace game
