/*
 * Runs the Journey on top of GameLogic: it supplies the board of a level, reacts when the level is
 * cleared or lost, and moves the player on. Its state is in LocalStorage, not in members, so the
 * static methods and the running game see the same values. ProcessStageClear and ProcessCareerLost
 * store a result, which stays until the player claims, retries or gives up, or until PrepareStage
 * drops a loss. Unlocking is separate: UpdateJourneyUnlock counts stages and CheckShowUnlock
 * announces the mode.
 */
#include "game/flow/JourneyLogic.h"

#include "engine/values/Texts.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/language/LocalizationKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/board/ConfigManager.h"
#include "game/board/GameManager.h"
#include "game/board/TileGenerator.h"
#include "game/catalogs/Catalogs.h"
#include "game/flow/ClassicLogic.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyModel.h"
#include "game/flow/LaunchState.h"
#include "game/player/CoinLogic.h"
#include "game/player/PlayerData.h"
#include "game/player/PrefsDefines.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/common/NoticePopView.h"
#include "game/screens/journey/JourneyHardView.h"
#include "game/screens/journey/JourneyUnlockView.h"
#include "game/screens/journey/LoseMoneyView.h"
#include "game/screens/journey/NewObsUnlockView.h"
#include "game/screens/journey/WellDoneView.h"
#include "game/screens/journey/WinMoneyView.h"
#include <algorithm>
#include <sstream>

namespace game
{

JourneyLogic::JourneyLogic()
{
    LogKit::I("JourneyLogic Init...");
}

// ---- Progress

int JourneyLogic::CurrentStage()
{
    // A stored value below 1 is raised to 1, the number of the first level.
    return std::max(App::LocalStorage->GetCount(PrefsDefines::JourneyLevel), 1);
}

// Another level starts without replays and without a result, while saving the same level again
// keeps both. The comparison has to come before the new number is stored, or it would never find a
// difference.
void JourneyLogic::SaveCurrentStage(int stage)
{
    if (stage != CurrentStage())
        for (const char* key : {PrefsDefines::JourneyLevelReplayCount, PrefsDefines::JourneyLevelResult})
            App::LocalStorage->SetData(key, 0);
    App::LocalStorage->SetData(PrefsDefines::JourneyLevel, stage);
    App::LocalStorage->Save();
}

int JourneyLogic::CurrentLevelReplayCount()
{
    return App::LocalStorage->GetCount(PrefsDefines::JourneyLevelReplayCount);
}

static void AddCurrentLevelReplayCount()
{
    App::LocalStorage->SetData(PrefsDefines::JourneyLevelReplayCount,
                               JourneyLogic::CurrentLevelReplayCount() + 1);
    App::LocalStorage->Save();
}

Future<std::shared_ptr<const JourneyLevelData>> JourneyLogic::LoadLevel(int stage)
{
    std::shared_ptr<const JourneyLevelData> level;
    try
    {
        level = co_await JourneyLevelCatalogLogic::EnsureLevelDataAsync(stage);
    }
    catch (const std::exception& error)
    {
        // The error goes no further. The level stays nullptr, so an exception ends in the same
        // notice as a level that isn't found.
        LogKit::E(Format("Journey game start failed unexpectedly: {0}", error.what()));
    }
    if (!level)
        App::UI->OpenAsync<NoticePopView>({.text = App::Localization->Translate("k_journey_level_missing")});
    co_return level;
}

// ---- Unlocking

static bool IsUnlockShown()
{
    return App::LocalStorage->GetData(PrefsDefines::JourneyUnlockShow, false);
}

bool JourneyLogic::IsJourneyAvailable()
{
    // Once announced, the Journey stays open even if the remote config later asks for more stages.
    // Switching it off in the config still closes it for those players too.
    return RemoteConfigManager::Instance().journey.enable && (IsUnlockShown() || GetLeftCountToUnlock() == 0);
}

int JourneyLogic::GetLeftCountToUnlock()
{
    int cleared = App::LocalStorage->GetCount(PrefsDefines::JourneyUnlockLevelNum);
    // Taking the larger number first keeps the result from going below 0: with 10 stages needed, 4
    // cleared ones leave 10 - 4 = 6, and 12 cleared ones leave 12 - 12 = 0.
    return std::max(RemoteConfigManager::Instance().journey.validation, cleared) - cleared;
}

void JourneyLogic::UpdateJourneyUnlock()
{
    // Counting ends when the needed number is reached. If the config raises that number before the
    // announcement, counting goes on from the stored value.
    if (!RemoteConfigManager::Instance().journey.enable || IsUnlockShown() || GetLeftCountToUnlock() == 0)
        return;
    App::LocalStorage->SetData(PrefsDefines::JourneyUnlockLevelNum,
                               App::LocalStorage->GetCount(PrefsDefines::JourneyUnlockLevelNum) + 1);
    App::LocalStorage->Save();
}

// Does not call Save; CheckShowUnlock and IssueFixUtil do so after it. A repeated call returns
// early and so keeps the time of the first announcement.
void JourneyLogic::ForceSaveJourneyUnlockShow()
{
    if (IsUnlockShown())
        return;
    App::LocalStorage->SetData(PrefsDefines::JourneyUnlockShow, true);
    App::LocalStorage->SetTimestamp(PrefsDefines::JourneyUnlockShowTimestamp);
}

// For players who stay in Classic after the Journey was announced: renews the time of the announcement, at
// most once a day, when they clear another stage.
static void MarkStageAfterUnlock()
{
    if (App::LocalStorage->DaysSince(PrefsDefines::JourneyUnlockShowTimestamp) < 1)
        return;
    int cleared = StatisticsManager::BPlay(),
        marked = App::LocalStorage->GetCount(PrefsDefines::JourneyUnlockBplay);
    if (marked > 0 && cleared > marked)
        App::LocalStorage->SetTimestamp(PrefsDefines::JourneyUnlockShowTimestamp);
    // The marker alternates between a stage count and 0. With marker 0 and 30 cleared stages, 30
    // is stored; at 31 the time is renewed and the marker returns to 0. The renewed time then
    // makes the check at the top return early until a day has passed.
    if (marked == 0 || cleared > marked)
        App::LocalStorage->SetData(PrefsDefines::JourneyUnlockBplay, marked == 0 ? cleared : 0);
    App::LocalStorage->Save();
}

bool JourneyLogic::CheckShowUnlock()
{
    if (!IsJourneyAvailable())
        return false;
    if (IsUnlockShown())
    {
        MarkStageAfterUnlock();
        return false;
    }
    LogKit::I("Journey Mode Unlocked!");
    // Stored before the popup opens, so a later call finds the Journey announced and doesn't open
    // it again.
    ForceSaveJourneyUnlockShow();
    App::LocalStorage->Save();
    App::UI->OpenAsync<JourneyUnlockView>();
    return true;
}

// ---- The Journey page of the menu

JourneyLogic::ShowState JourneyLogic::GetShowState()
{
    int levels = JourneyLevelCatalogLogic::CurrentLevelCount(), stage = CurrentStage();
    if (levels <= 0 || !IsJourneyAvailable())
        return ShowState::Locked;
    // With 100 levels, stages 97 to 100 give Last3Level. Stage 101, reached after the last level
    // was completed, is Normal again.
    return stage >= levels - 3 && stage <= levels ? ShowState::Last3Level : ShowState::Normal;
}

JourneyLogic::StageRange JourneyLogic::GetStageRange(int maxCount)
{
    int levels = JourneyLevelCatalogLogic::CurrentLevelCount(), first = CurrentStage();
    if (levels <= 0)
        return {first, first};
    // The window stops moving at the end of the catalog. With 100 levels and maxCount 5, stage 50
    // gives 50 to 54, and stage 98 gives min(98, 96) = 96, so 96 to 100. A stage beyond the
    // catalog isn't pulled back: 101 gives 101 to 105. The lower bound of 1 matters when there are
    // fewer levels than maxCount.
    if (first <= levels)
        first = std::max(std::min(first, levels - maxCount + 1), 1);
    return {first, first + maxCount - 1};
}

// ---- The result of a level

enum class StageResult { None, Cleared, Lost };

static void SaveResult(StageResult result)
{
    // The position in the enum is what gets stored: 0 None, 1 Cleared, 2 Lost. Reordering
    // StageResult would change the meaning of results in existing saves.
    App::LocalStorage->SetData(PrefsDefines::JourneyLevelResult, int(result));
    GameLogic::Instance().SaveFinishedGame();
}

// Drops the result and the saved board together, with one Save at the end, so that neither
// outlives the other.
static void ClearStageResult()
{
    App::LocalStorage->SetData(PrefsDefines::JourneyLevelResult, int(StageResult::None));
    GameLogic::Instance().DeleteGameData(ENumGameStyle::Journey);
    App::LocalStorage->Save();
}

static StageResult SavedResult()
{
    return StageResult(App::LocalStorage->GetData(PrefsDefines::JourneyLevelResult, 0));
}

bool JourneyLogic::HasResult() const
{
    return SavedResult() != StageResult::None;
}

// A win leads straight to WinMoneyView here, without the WellDoneView that ProcessStageClear opens
// at the moment of clearing.
bool JourneyLogic::ShowResult()
{
    switch (SavedResult())
    {
    case StageResult::Lost:
        App::UI->OpenAsync<LoseMoneyView>({.game = GameLogic::Instance().InGameData});
        return true;
    case StageResult::Cleared:
        App::UI->OpenAsync<WinMoneyView>({.game = GameLogic::Instance().InGameData});
        return true;
    default:
        return false;
    }
}

// All changes happen in one frame, so LocalStorage keeps either all or none of them if the app is killed.
void JourneyLogic::ClaimReward(bool hasAdMultiplier)
{
    const InGameData& game = *GameLogic::Instance().InGameData;
    // The amount to animate grows only if the coins were granted. Otherwise the Journey page would
    // show coins flying that the balance never received.
    if (CoinLogic::TryGrantLevelReward(game.Mode, hasAdMultiplier))
        JourneyModel::AddRewardCoinFlyAmount(CoinLogic::CalculateLevelReward(game.Mode, hasAdMultiplier));
    ClearStageResult();
    // The next level is counted from the finished game, not from the stored progress. The change
    // of level also resets the replay count.
    SaveCurrentStage(game.Stage + 1);
}

Task JourneyLogic::ContinueAfterWin()
{
    GameLogic& logic = GameLogic::Instance();
    // This pointer keeps the game alive during the load and identifies it afterwards: the player
    // may have left it by then, and IsRunning stops the rest.
    std::shared_ptr<InGameData> game = logic.InGameData;
    // With a configured value of 20, a win in level 19 goes on to level 20, while a win in level
    // 20 returns to the menu without loading level 21.
    bool goesHome = game->Stage >= RemoteConfigManager::Instance().backHome.validation;
    bool isThere = !goesHome && co_await LoadLevel(game->Stage + 1);
    if (!logic.IsRunning(game))
        co_return;
    if (isThere)
    {
        JourneyModel::TakeRewardCoinFlyAmount(); // already shown by the game's coin bar
        App::UI->Close<WinMoneyView>();
        co_return logic.NextStage();
    }
    // Also reached when the next level couldn't be loaded. The coins to animate stay stored here,
    // so the Journey page can still show them.
    logic.EndGame(EEndPath::Success);
    App::ChangeProcedure<LaunchState>({.mode = EMainBarMode::Journey});
}

// Leaves the replay count alone, because ProcessCareerLost has already raised it for this loss.
void JourneyLogic::RetryLevel()
{
    ClearStageResult();
    App::UI->Close<LoseMoneyView>();
    GameLogic::Instance().RetryStage(false);
}

void JourneyLogic::GiveUp()
{
    ClearStageResult();
    GameLogic::Instance().EndGame(EEndPath::Fail);
    // LaunchState resolves Home to Classic, so the menu doesn't open on the Journey page.
    App::ChangeProcedure<LaunchState>({.mode = EMainBarMode::Home});
}

// ---- Special tiles

// The tile types that were already explained to the player, oldest first. Stored as text: "2,4".
static std::vector<int> UnlockedGameplayTypes()
{
    std::vector<int> types;
    std::istringstream text(App::LocalStorage->GetData(PrefsDefines::JourneyGameplayUnlockTypes, ""));
    for (std::string number; std::getline(text, number, ',');)
    {
        const int type = ParseNumber<int>(number).value_or(0);
        // Normal, unknown and repeated numbers are dropped, so "2,2,4" is read as 2 and 4 if both
        // are known types. Empty text gives an empty list.
        if (type != int(TileType::Normal) && IsKnown(TileType(type)) && std::ranges::count(types, type) == 0)
            types.push_back(type);
    }
    return types;
}

// Rewrites the whole list from its parsed form, which also removes entries the parser rejects.
// With 2 known, adding 4 builds "2," and then "2,4".
static void SaveJourneyGameplayUnlocked(TileType type)
{
    std::string text;
    for (int known : UnlockedGameplayTypes())
        text += ToText(known) + ",";
    App::LocalStorage->SetData(PrefsDefines::JourneyGameplayUnlockTypes, text + ToText(int(type)));
    App::LocalStorage->Save();
}

// The first special tile type on the board that was not explained yet, or Normal. Skips obstacles.
static TileType GetCurrentLevelLockedGameplayType()
{
    std::vector<int> known = UnlockedGameplayTypes();
    for (TileType type :
         {TileType::Puzzle, TileType::Lock, TileType::Link, TileType::MagicMove, TileType::Layered})
        if (std::ranges::count(known, int(type)) == 0 &&
            std::ranges::count(GameManager::Instance->board.Pieces(), type, &Piece::type) > 0)
            return type;
    return TileType::Normal;
}

// Introduces one type per call, in the fixed order of the list above. If a board has two new
// types, the second is left for a later call. The type is stored before the view opens, so it
// isn't introduced twice.
bool JourneyLogic::ShowNewTileIntro()
{
    TileType type = GetCurrentLevelLockedGameplayType();
    if (type == TileType::Normal)
        return false;
    SaveJourneyGameplayUnlocked(type);
    App::UI->OpenAsync<NewObsUnlockView>({.type = type});
    LogKit::I(Format("Journey gameplay unlock view opened. type={0}", type));
    return true;
}

// ---- The running game

std::optional<GameStyleLogic::SaveKeys> JourneyLogic::Keys() const
{
    // These keys differ from InGameData and GridData, so a Journey board doesn't overwrite what is
    // stored there.
    return SaveKeys{PrefsDefines::JourneyInGameData, PrefsDefines::JourneyGridData};
}

bool JourneyLogic::HasMode(ENumGameMode mode) const
{
    // The Journey accepts the modes of Classic and SuperHard in addition.
    return mode == ENumGameMode::SuperHard || ClassicLogic::Instance().HasMode(mode);
}

// Takes the game by value because the coroutine still needs the stage after its co_await, when a
// reference might no longer be valid. Gives nullopt if the level or its grid config isn't found.
Future<std::optional<TileGenerator::Stage>> JourneyLogic::GenerateStage(InGameData game) const
{
    auto level = co_await JourneyLevelCatalogLogic::EnsureLevelDataAsync(game.Stage);
    const GridConfig* grid =
        level ? ConfigManager::Instance().GetGridConfigById(level->gridConfig.id) : nullptr;
    if (!grid)
        co_return std::nullopt;
    // Comes after the checks, so the next level is prefetched only once the current one is usable.
    JourneyLevelCatalogLogic::PrefetchNextLevelData(game.Stage);
    int faceCount = int(ConfigManager::Instance().CurrentTileStyle().spriteNames.size());
    TileGenerator::Stage stage{*grid,
                               TileGenerator::GenerateTiles(*level, *grid, faceCount),
                               ENumGameMode(level->levelInfo.difficulty),
                               level->levelInfo.name,
                               level->configSource,
                               level->configVersion};
    // Only a hammer removes an unpaired tile. Before it is unlocked, nobody could get past such a level.
    const bool hasHammer = PlayerData::Instance().HammerProp.CheckUnlockCondition();
    if (stage.board.CheckLeftCount() == 0 || (!hasHammer && stage.board.HasUnpairedTile()))
    {
        LogKit::E(Format("Journey level {0} can't be cleared. A spare board replaces it.", game.Stage));
        // Only grid and board are replaced. The stage keeps the mode, name, source and version of
        // the requested level, so its difficulty stays the same for the player.
        const TileGenerator::Stage spare = TileGenerator::FallbackStage(stage.mode);
        stage.grid = spare.grid;
        stage.board = spare.board;
    }
    co_return stage;
}

// Score and play time start at 0 in each level. A saved loss is forgotten if its board could not be restored;
// a saved win is still paid.
void JourneyLogic::PrepareStage(InGameData& game) const
{
    game.ResetAllData();
    // Set after the reset, so that the game starts with the stored count whatever the reset does
    // to this field.
    game.ReplayCount = CurrentLevelReplayCount();
    if (SavedResult() == StageResult::Lost)
        App::LocalStorage->SetData(PrefsDefines::JourneyLevelResult, int(StageResult::None));
}

float JourneyLogic::ShowStageIntro(const InGameData& game) const
{
    // A game that already has a result gets no intro, since the level is over and only its result
    // is left to show.
    if (!IsHard(game.Mode) || HasResult())
        return 0;
    App::UI->OpenAsync<JourneyHardView>({.mode = game.Mode});
    return 0.1f;
}

// The result is stored before the view opens. If the app is closed during WellDoneView, ShowResult
// can still lead the player to the reward.
void JourneyLogic::ProcessStageClear(InGameData& game)
{
    GameLogic::Instance().CountStageClear(game);
    SaveResult(StageResult::Cleared);
    App::UI->OpenAsync<WellDoneView>({.game = GameLogic::Instance().InGameData});
}

// A restart counts like a loss. PrepareStage copies the total into the game when the level is set
// up.
void JourneyLogic::ProcessReplay()
{
    AddCurrentLevelReplayCount();
}

// No loss is stored yet, because the player may still accept the offer to continue.
void JourneyLogic::ProcessCareerOver(InGameData& game)
{
    GameLogic::Instance().OfferRelive(game);
}

// Makes the loss final: it counts as a replay and is stored, so it is shown again after a restart.
void JourneyLogic::ProcessCareerLost(InGameData&)
{
    AddCurrentLevelReplayCount();
    SaveResult(StageResult::Lost);
}

// Opens the screen only. It relies on ProcessCareerLost for the stored result that RetryLevel and
// GiveUp clear later.
void JourneyLogic::ProcessCareerFail(InGameData&)
{
    App::UI->OpenAsync<LoseMoneyView>({.game = GameLogic::Instance().InGameData});
}

} // namespace game
