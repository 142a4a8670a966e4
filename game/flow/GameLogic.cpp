/*
 * Takes a game from its start through its stages to its end, and leaves what differs between
 * styles to the GameStyleLogic that LogicOf picks. A start puts one shared object into both
 * InGameData and _pendingGameContext; after the waits for ads or level data, pointer comparison
 * tells whether that start is still wanted. A lost game goes through OfferRelive and
 * PlayCareerOver, and then either continues with a hammer or is settled by FinalizeLoss. EndGame
 * cancels whatever is pending or delayed, so code that resumes after a wait has to check that its
 * game still runs.
 */
#include "game/flow/GameLogic.h"

#include "engine/values/Random.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/board/ConfigManager.h"
#include "game/board/GameManager.h"
#include "game/board/TileManager.h"
#include "game/flow/ClassicLogic.h"
#include "game/flow/DEZIroReduvav.h"
#include "game/flow/GameState.h"
#include "game/flow/GuideLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/player/PrefsDefines.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/journey/LoseMoneyView.h"
#include "game/screens/journey/WellDoneView.h"
#include "game/screens/journey/WinMoneyView.h"
#include "game/screens/menu/ModeSelectView.h"
#include "game/screens/play/GameSceneView.h"
#include "game/screens/play/ReliveView.h"
#include "game/screens/play/StageResultView.h"
#include "game/services/AudioManager.h"
#include <algorithm>

namespace game
{

using namespace EventDefines;

GameLogic::GameLogic()
{
    // Ticks once a second for the lifetime of this object. Stage time is counted only between
    // StartStageTimer and Halt.
    Every(1, [this] {
        if (InGameData && _isStageTimerOn)
            InGameData->CalculateDuration();
    });
    LogKit::I("GameLogic Init...");
}

// ---- Starting

GameStyleLogic& GameLogic::LogicOf(ENumGameStyle style)
{
    // GuideLogic serves each style without a case of its own, so a new style needs a case here.
    switch (style)
    {
    case ENumGameStyle::Classic:
        return ClassicLogic::Instance();
    case ENumGameStyle::Journey:
        return JourneyLogic::Instance();
    default:
        return GuideLogic::Instance();
    }
}

// Only one game start may be pending at a time.
bool GameLogic::TryBeginGameStart(ENumGameStyle style, ENumGameMode mode) const
{
    // Stays set until TryAcceptGameSceneEntry takes the game over, EndGame cancels it or the
    // Journey level fails to load. Requests made in between are refused.
    if (_pendingGameContext)
        LogKit::W(Format("Game start request ignored because another start is pending. style={0}, mode={1}",
                         style, mode));
    return !_pendingGameContext;
}

// With Continue the stage and the mode come from the saved game and `stage` has no effect; any
// other mode deletes the saved game first. True means that the start is under way, not that the
// game has been entered: the ad may still be showing, and EndGame can still cancel.
bool GameLogic::CreateGame(ENumGameStyle style, ENumGameMode mode, EStartPath path, int stage)
{
    if (!TryBeginGameStart(style, mode))
        return false;
    game::InGameData game{.GameStyle = style, .Mode = mode, .StartPath = path, .Stage = stage};
    if (mode == ENumGameMode::Continue)
    {
        auto saved = TryGetSavedGameData(style);
        if (!saved)
        {
            LogKit::W(Format("Cannot continue game because saved data is invalid. style={0}", style));
            DeleteGameData(style);
            return false;
        }
        game = *saved;
        // The saved path tells how the game was started back then, so the caller's path replaces
        // it.
        game.StartPath = path;
        if (style == ENumGameStyle::Classic)
            StatisticsManager::LogUserActionContinueGame(game);
    }
    else
        DeleteGameData(style);
    // Both must point to the same object, because IsGameEntryContextCurrent compares addresses,
    // not contents.
    InGameData = _pendingGameContext = std::make_shared<game::InGameData>(game);
    // Tests the parameter and not game.Mode, which a restored game has replaced with its own mode.
    EnterGameAfterInterstitial(InGameData, mode == ENumGameMode::Continue ? "level_continue" : "level_start");
    return true;
}

void GameLogic::StartClassic(ENumGameMode mode)
{
    // Has to be read before EndGame, which clears InGameData.
    const bool wasLost = bool(InGameData);
    // With Success, EndGame neither saves the old game nor reports an exit.
    EndGame(EEndPath::Success);
    auto create = [=, this] { CreateGame(ENumGameStyle::Classic, mode, EStartPath::Play); };
    if (!wasLost)
        return create();
    App::UI->Close<ModeSelectView>();
    // Kept in _careerOver so that EndGame can stop the delayed start. It must be assigned after
    // the EndGame call above, which stops whatever is stored there.
    _careerOver = After(0.41f, create); // when the popup has closed
}

// Takes the pointer by value because the game must outlive the wait for the ad. If EndGame runs
// during that wait, EnterGame finds that the entry is no longer current and does nothing.
Task GameLogic::EnterGameAfterInterstitial(std::shared_ptr<game::InGameData> entry, std::string scene)
{
    if (!LogicOf(entry->GameStyle).IsTutorial())
        co_await DEZIroReduvav::Instance().ShowInterstitialAd(scene);
    EnterGame(entry);
}

void GameLogic::EnterGame(const std::shared_ptr<game::InGameData>& entry)
{
    if (!IsGameEntryContextCurrent(entry))
        return;
    App::Procedure->Leave(); // ChangeProcedure ignores the state that is current
    App::ChangeProcedure<GameState>({.entry = entry});
}

Future<bool> GameLogic::CreateJourneyGame()
{
    constexpr ENumGameStyle Journey = ENumGameStyle::Journey;
    if (!TryBeginGameStart(Journey, ENumGameMode::Continue))
        co_return false;
    auto entry = std::make_shared<game::InGameData>(
        game::InGameData{.GameStyle = Journey, .Stage = JourneyLogic::CurrentStage()});
    // Set before the level is loaded, so that a second request made during the wait is refused.
    // InGameData follows only when the level is there.
    _pendingGameContext = entry;
    const auto level = co_await JourneyLogic::LoadLevel(entry->Stage);
    // Compares with this very entry instead of testing for null: after a cancel, another start may
    // already be pending, and it must be left alone.
    if (entry != _pendingGameContext)
        co_return false; // EndGame has canceled this start
    if (!level)
    {
        LogKit::E("Current Journey level data is null, cannot create journey game.");
        // Without this, later starts would be refused as long as no EndGame clears it.
        _pendingGameContext = nullptr;
        co_return false;
    }
    auto saved = TryGetSavedGameData(Journey);
    // A saved board fits only the same stage in the same version of its level: one saved with
    // version 3 is dropped once the level has version 4. The saved data is copied into the
    // existing object, so that the entry remains the pending one.
    if (saved && saved->Stage == entry->Stage && saved->ConfigVersion == level->configVersion)
    {
        *entry = *saved;
        entry->StartPath = EStartPath::Continue;
        // Taken from JourneyLogic, in place of the count in the saved copy.
        entry->ReplayCount = JourneyLogic::CurrentLevelReplayCount();
    }
    else
    {
        if (saved)
            LogKit::I("Journey saved game ignored because level config version changed.");
        DeleteGameData(Journey);
        // A fresh Journey game takes its mode from the level's difficulty, whose numbers therefore
        // have to match those of ENumGameMode.
        entry->Mode = ENumGameMode(level->levelInfo.difficulty);
    }
    JourneyLogic::ForceSaveJourneyUnlockShow(); // its players need no announcement
    // Must come before EnterGame, which ignores an entry that isn't the running game.
    InGameData = entry;
    EnterGame(entry);
    co_return true;
}

bool GameLogic::IsGameEntryContextCurrent(const std::shared_ptr<game::InGameData>& entry) const
{
    // The first test rejects a start that was accepted or replaced, the second one a game that has
    // ended.
    return entry == _pendingGameContext && IsRunning(entry);
}

// Succeeds once for each start. It clears the pending entry, so a second call with the same game
// returns false, and a new start becomes possible.
bool GameLogic::TryAcceptGameSceneEntry(const std::shared_ptr<game::InGameData>& entry)
{
    if (!IsGameEntryContextCurrent(entry))
        return false;
    _pendingGameContext = nullptr;
    return true;
}

// ---- The saved game

std::optional<game::InGameData> GameLogic::TryGetSavedGameData(ENumGameStyle style) const
{
    auto keys = LogicOf(style).Keys();
    auto saved = keys ? game::InGameData::RestoreData(keys->game) : std::nullopt;
    // Rejects data of another style or with a mode that this style doesn't have. CreateGame then
    // deletes it and reports that there is nothing to continue.
    bool isKnown = saved && saved->GameStyle == style && LogicOf(style).HasMode(saved->Mode);
    return isKnown ? saved : std::nullopt;
}

void GameLogic::DeleteGameData(ENumGameStyle style)
{
    // Removes the game and its board together, as one is of no use without the other. A style
    // without keys has nothing saved.
    if (auto keys = LogicOf(style).Keys())
        for (const char* key : {keys->game, keys->board})
            game::InGameData::DeleteData(key);
}

// Saves nothing when no move is left: a restored game must be playable.
void GameLogic::SaveGameData() const
{
    if (GameManager::Instance && GameManager::Instance->board.CheckLeftCount() > 0)
        SaveFinishedGame();
}

void GameLogic::SaveFinishedGame() const
{
    // Style() needs a running game, so it is asked only if there is one. Styles without keys are
    // not saved.
    auto keys = InGameData ? Style().Keys() : std::nullopt;
    if (!keys || !GameManager::Instance)
        return;
    App::LocalStorage->SetData(keys->board, GameManager::Instance->Save());
    InGameData->SaveData(keys->game); // calls LocalStorage->Save(), which also writes the board
}

// ---- End of a stage

void GameLogic::Halt()
{
    IsGameActive = _isStageTimerOn = false;
}

void GameLogic::ProcessStageClear()
{
    if (!InGameData)
        return;
    Halt();
    // Moves of the cleared stage must not be undone in the next one. The event lets the screens
    // update their undo button.
    InGameData->UndoHistory.clear();
    App::Event->DispatchEvent(OnUndoChange);
    Style().ProcessStageClear(*InGameData);
}

void GameLogic::DebugProcessStageComplete()
{
    LogKit::I("Debug Process Stage Complete");
    if (!GameManager::Instance)
        return;
    // Empties the board first, then takes the same route as a real clear, including rewards and
    // reports of the style.
    GameManager::Instance->DebugClearTiles();
    ProcessStageClear();
}

static void LogStageEnd(InGameData& game, EEndPath path)
{
    // Completes the stage's figures before they are reported.
    game.CalculateStageEnd();
    StatisticsManager::LogGameLevelEnd(game, path);
}

void GameLogic::CountStageClear(game::InGameData& game)
{
    // Raises the play count that DEZIroReduvav compares with its thresholds for interstitials and
    // the banner.
    StatisticsManager::UpdateBPlay();
    LogStageEnd(game, EEndPath::Success);
    StatisticsManager::LogGameLevelEndSuccess();
}

void GameLogic::NextStage()
{
    if (!InGameData)
        return;
    InGameData->StartPath = EStartPath::Play;
    ++InGameData->Stage;
    // False begins the stage afresh instead of from the saved board.
    App::Event->DispatchEvent(OnStageStart, false);
}

void GameLogic::RetryStage(bool isRefresh)
{
    if (!InGameData)
        return;
    // A refresh gives up a stage in progress, so the failure is reported here. A plain retry
    // reports nothing, since FinalizeLoss does that for a lost stage.
    if (isRefresh)
    {
        LogStageEnd(*InGameData, EEndPath::Fail);
        Style().ProcessReplay();
    }
    InGameData->StartPath = isRefresh ? EStartPath::Refresh : EStartPath::Retry;
    App::Event->DispatchEvent(OnSelectMaskChange, false, true);
    App::Event->DispatchEvent(OnStageStart, false);
}

void GameLogic::ProcessCareerOver()
{
    if (!InGameData)
        return;
    Halt();
    Style().ProcessCareerOver(*InGameData);
}

// Without a possible revive the loss is settled before the animation, so quitting during it can't
// bring the game back. Otherwise the saved game is kept until the player has answered in
// ReliveView. The decision is made once and passed on, so a change of network or coins during the
// animation can't lead to a branch that doesn't fit.
void GameLogic::OfferRelive(game::InGameData& game)
{
    bool canRelive = CanShowReliveView();
    if (!canRelive)
        FinalizeLoss(game);
    _careerOver = PlayCareerOver(canRelive);
}

Task GameLogic::PlayCareerOver(bool canRelive)
{
    // Holds on to the game that was lost, as InGameData may be empty or another game after the
    // waits, which take 3.3 seconds in all.
    std::shared_ptr<game::InGameData> game = InGameData;
    GameManager::Instance->Tiles().SetAllTileFrozeActive(true);
    co_await Seconds(1.5f);
    App::Event->DispatchEvent(OnSelectMaskChange, true, true);
    co_await Seconds(1.8f);
    if (!IsRunning(game))
        co_return;
    App::Event->DispatchEvent(OnSelectMaskChange, false, true);
    // The answer leads to OnReliveViewResult, which still has to settle a declined revive. In the
    // other branch OfferRelive has already done so, and only the style's reaction is left.
    if (canRelive)
        App::UI->OpenAsync<ReliveView>({.callback = [this](bool relive) { OnReliveViewResult(relive); }});
    else
        Style().ProcessCareerFail(*game);
}

// A revive costs one hammer: owned, bought with coins, or earned with a rewarded ad. Players who don't own
// several must be able to go on after a single strike, as they would have to pay again at once.
bool GameLogic::CanShowReliveView() const
{
    const GameProp& hammer = PlayerData::Instance().HammerProp;
    // A free use from the guide counts as one more hammer: one owned plus a free use makes 2.
    const int owned = hammer.Count() + int(hammer.HasGuideFreeUse());
    // With 2 hammers a revive is offered even if no single strike rescues the board. With 1, a
    // rescue must exist. With 0, a rescue must exist and the player needs enough coins or an
    // available rewarded ad.
    return hammer.CheckUnlockCondition() &&
           (owned > 1 || !GameManager::Instance->board.FindRescues().empty()) &&
           (owned > 0 || PlayerData::Instance().CoinData.HasEnoughCoin(hammer.CoinPrice()) ||
            (RemoteConfigManager::Instance().economy.revive_ad_enabled &&
             DEZIroReduvav::Instance().CanShowRewardAd()));
}

void GameLogic::OnReliveViewResult(bool relive)
{
    // The game may have ended while the view was open.
    if (!InGameData)
        return;
    if (relive)
        return BeginHammerRevive();
    FinalizeLoss(*InGameData);
    Style().ProcessCareerFail(*InGameData);
}

void GameLogic::BeginHammerRevive()
{
    // Reverses the freeze of PlayCareerOver and the effect of Halt, then opens hammer mode with
    // the rescuing tiles. That list can be empty for a player with several hammers.
    GameManager& manager = *GameManager::Instance;
    _isHammerRelive = true;
    manager.Tiles().SetAllTileFrozeActive(false);
    manager.isTileAction = false;
    IsGameActive = true;
    StartStageTimer();
    manager.EnterHammerMode(true, manager.board.FindRescues());
}

// Makes the loss final: deletes the saved game, reports the failed stage and settles the reward.
void GameLogic::FinalizeLoss(game::InGameData& game)
{
    DeleteGameData(game.GameStyle);
    LogStageEnd(game, EEndPath::Fail);
    Style().ProcessCareerLost(game);
}

// Exit saves the game and, outside the tutorial, reports it; OnlyExit just saves; other paths do
// neither. Returns the style of the ended game, or Classic if there was none.
ENumGameStyle GameLogic::EndGame(EEndPath path)
{
    // Cleared even if no game is running, because a Journey start that still loads its level has
    // only this pointer.
    _pendingGameContext = nullptr;
    // Stops the loss animation or the delayed start of StartClassic.
    _careerOver.Stop();
    _isHammerRelive = false;
    if (!InGameData)
        return ENumGameStyle::Classic;
    // Has to happen while InGameData is set and the board exists, so before the exchange and the
    // closing of GameSceneView below.
    if (path == EEndPath::Exit || path == EEndPath::OnlyExit)
        SaveGameData();
    if (path == EEndPath::Exit && !Style().IsTutorial())
    {
        LogStageEnd(*InGameData, path);
        StatisticsManager::LogUserActionBackToHome(*InGameData);
    }
    Halt();
    AudioManager::StopSoundByChannel("show_tile");
    // Cleared first: closing a screen resumes the tasks that wait for its animations, and they ask whether
    // their game is still running.
    const std::shared_ptr<game::InGameData> ended = std::exchange(InGameData, nullptr);
    App::UI->Close<StageResultView>();
    App::UI->Close<ReliveView>();
    App::UI->Close<WellDoneView>();
    App::UI->Close<WinMoneyView>();
    App::UI->Close<LoseMoneyView>();
    App::UI->Close<GameSceneView>();
    return ended->GameStyle;
}

// ---- Texts and values for screens

std::string GameLogic::GetModeDesc(ENumGameMode mode) const
{
    using enum ENumGameMode;
    const char* key = mode == Easy        ? "k_mode_easy"
                      : mode == Normal    ? "k_mode_normal"
                      : mode == Hard      ? "k_mode_hard"
                      : mode == SuperHard ? "k_mode_super_hard"
                                          : nullptr;
    // Modes without a text, such as Continue, give an empty string.
    return key ? App::Localization->Translate(key) : "";
}

std::string GameLogic::GetModeScoreTypeDesc(EModeScoreType type) const
{
    using enum EModeScoreType;
    const char* key = type == Daily     ? "k_top_daily_title"
                      : type == Weekly  ? "k_top_weekly_title"
                      : type == Monthly ? "k_top_monthly_title"
                      : type == Yearly  ? "k_top_yearly_title"
                      : type == AllTime ? "k_top_all_time_title"
                                        : nullptr;
    return key ? App::Localization->Translate(key) : "";
}

bool GameLogic::CheckModeCanSelect(ENumGameMode mode) const
{
    // Only Hard has to be unlocked, by the best stage reached in a single Normal career. With an
    // unlockStage of 10, a best of 9 keeps it locked and 10 opens it.
    return mode != ENumGameMode::Hard ||
           PlayerData::Instance().GetModeTopData(ENumGameMode::Normal)->onceCareerTopStage >=
               ConfigManager::Instance().hardModeConfig.unlockStage;
}

// Returns a fraction, not a percentage, and 0 if the mode or the stage has no configuration. It
// contains a random part, so two calls for the same stage can differ.
float GameLogic::GetWinPercent(ENumGameMode mode, int stage) const
{
    const ModeConfig* config = ConfigManager::Instance().GetModeConfig(mode);
    const WinPercentConfigData* row = ConfigManager::Instance().GetWinPercentConfigDataByStage(stage);
    if (!config || !row)
        return 0;
    constexpr int NoEnd = -1;
    // At least 1, so that a row of a single stage doesn't divide by zero.
    float passed = float(stage - row->minStage), stages = float(std::max(row->maxStage - row->minStage, 1));
    // In a row from stage 10 to 20 with 20 to 40 percent, stage 15 is halfway and gives 0.3. A row
    // without an end rises by 0.2 a stage up to its maximum: from stage 50 with 80 percent, stage
    // 52 gives 0.4, and 54 and later give 0.8.
    float part = row->maxStage == NoEnd ? std::min(passed / 5, row->maxPercent / 100)
                                        : Lerp(row->minPercent, row->maxPercent, passed / stages) / 100;
    // With a mode range of 40 to 90, a part of 0.3 gives 55, shifted by at most 0.3 either way.
    float percent =
        Lerp(config->winPercentMin, config->winPercentMax, part) + float(Random::Int(-30, 30)) / 100;
    // The shift could leave the mode's range at either end, so the value is clamped before it
    // becomes a fraction, here about 0.55.
    return std::clamp(percent, config->winPercentMin, config->winPercentMax) / 100;
}

} // namespace game
