#include "game/flow/GameLogic.h"

#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/board/ConfigManager.h"
#include "game/board/GameManager.h"
#include "game/board/TileManager.h"
#include "game/flow/ClassicLogic.h"
#include "game/flow/EventDefines.h"
#include "game/flow/GameState.h"
#include "game/flow/JourneyLogic.h"
#include "game/flow/PrefsDefines.h"
#include "game/screens/GameSceneView.h"
#include "game/screens/StageResultView.h"
#include "game/services/AudioManager.h"
#include "game/services/StatisticsManager.h"
#include <cmath>

namespace game
{

using namespace EventDefines;

GameLogic::GameLogic()
{
    _stageClock = Every(1, [this] {
        if (InGameData)
            InGameData->CalculateDuration();
    });
    _stageClock.Pause();
}

// ---- Starting

bool GameLogic::CreateGame(ENumGameStyle style, ENumGameMode mode, EStartPath path, int stage)
{
    if (_pendingGameContext)
    {
        LogKit::W(Format("Game start request ignored because another start is pending. style={0}, mode={1}",
                         style, mode));
        return false;
    }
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
        game.StartPath = path;
    }
    else
        DeleteGameData(style);
    InGameData = _pendingGameContext = std::make_shared<game::InGameData>(game);
    App::Procedure->Destroy(); // so that it is entered anew
    App::ChangeProcedure<GameState>({.entry = InGameData});
    return true;
}

bool GameLogic::CreateJourneyGame()
{
    auto saved = TryGetSavedGameData(ENumGameStyle::Journey);
    if (saved && saved->Stage == JourneyLogic::CurrentStage())
        return CreateGame(ENumGameStyle::Journey, ENumGameMode::Continue, EStartPath::Continue);
    return CreateGame(ENumGameStyle::Journey, ENumGameMode::Easy, EStartPath::Play,
                      JourneyLogic::CurrentStage());
}

bool GameLogic::IsGameEntryContextCurrent(const std::shared_ptr<game::InGameData>& entry) const
{
    return entry && entry == _pendingGameContext && entry == InGameData;
}

bool GameLogic::TryAcceptGameSceneEntry(const std::shared_ptr<game::InGameData>& entry)
{
    if (!IsGameEntryContextCurrent(entry))
        return false;
    _pendingGameContext = nullptr;
    return true;
}

// ---- The saved game

std::optional<GameLogic::SaveKeys> GameLogic::KeysOf(ENumGameStyle style)
{
    if (style == ENumGameStyle::Classic)
        return SaveKeys{PrefsDefines::InGameData, PrefsDefines::GridData};
    if (style == ENumGameStyle::Journey)
        return SaveKeys{PrefsDefines::JourneyInGameData, PrefsDefines::JourneyGridData};
    return {};
}

std::optional<game::InGameData> GameLogic::TryGetSavedGameData(ENumGameStyle style) const
{
    auto keys = KeysOf(style);
    auto saved = keys ? game::InGameData::RestoreData(keys->game) : std::nullopt;
    if (!saved || saved->GameStyle != style)
        return {};
    bool isKnown = saved->Mode == ENumGameMode::Easy || saved->Mode == ENumGameMode::Normal ||
                   saved->Mode == ENumGameMode::Hard ||
                   (saved->Mode == ENumGameMode::SuperHard && style == ENumGameStyle::Journey);
    return isKnown ? saved : std::nullopt;
}

void GameLogic::DeleteGameData(ENumGameStyle style)
{
    if (auto keys = KeysOf(style))
        for (const char* key : {keys->game, keys->board})
            game::InGameData::DeleteData(key);
}

void GameLogic::SaveGameData() const
{
    auto keys = InGameData ? KeysOf(InGameData->GameStyle) : std::nullopt;
    if (!keys || !GameManager::Instance || GameManager::Instance->board.CheckLeftCount() == 0)
        return; // who comes back would find nothing to do
    App::LocalStorage->SetData(keys->board, GameManager::Instance->Save());
    InGameData->SaveData(keys->game); // which writes both to the device
}

// ---- Scoring

int GameLogic::RecordMove(const Outcome& outcome)
{
    UndoRecord undo = outcome.undo;
    undo.undoScore = outcome.length;
    InGameData->Score += outcome.length;
    InGameData->UndoHistory.push_back(std::move(undo));
    App::Event->DispatchEvent(OnUndoChange);
    if (outcome.length <= InGameData->TopRemoveTileScore)
        return 0;
    InGameData->TopRemoveTileScore = outcome.length;

    int praise = std::min(outcome.length / 5, 3);
    if (praise <= InGameData->CongratulationCount)
        return 0;
    return InGameData->CongratulationCount = praise;
}

void GameLogic::ShowRemoveTileScoreUI(int score, int praise, Vec2 place)
{
    App::Event->DispatchEvent(OnScoreShow, score, place);
    App::Event->DispatchEvent(OnScoreChange, InGameData->Score);
    if (praise)
        App::Event->DispatchEvent(OnNewCongratulation, praise, place);
}

void GameLogic::AddScore(int score)
{
    InGameData->Score += score;
    App::Event->DispatchEvent(OnScoreChange, InGameData->Score);
}

int GameLogic::GetStageClearScore(float stageMultiplier) const
{
    return int(std::nearbyint(float(InGameData->Stage) * stageMultiplier));
}

// ---- The end of a stage

void GameLogic::ProcessStageClear()
{
    if (!InGameData)
        return;
    IsGameActive = false;
    _stageClock.Pause();
    InGameData->UndoHistory.clear();
    App::Event->DispatchEvent(OnUndoChange);
    int score = 0;
    if (InGameData->GameStyle == ENumGameStyle::Classic)
    {
        ClassicLogic::ProcessClassicClearStage(InGameData->Mode, InGameData->Stage);
        score = GetStageClearScore(
            ConfigManager::Instance().GetModeConfig(InGameData->Mode)->modeScoreMultiplier);
        AddScore(score);
    }
    StatisticsManager::UpdateBPlay();
    InGameData->CalculateStageEnd();
    StatisticsManager::LogGameLevelEnd(*InGameData, EEndPath::Success);
    App::UI->OpenAsync<StageResultView>(
        {.score = score, .target = App::UI->GetUI<GameSceneView>()->GetStageStartTextFlyOutTargetPos()});
}

void GameLogic::NextStage()
{
    InGameData->StartPath = EStartPath::Play;
    ++InGameData->Stage;
    if (InGameData->GameStyle == ENumGameStyle::Journey)
        JourneyLogic::SaveCurrentStage(InGameData->Stage);
    App::Event->DispatchEvent(OnStageStart, false);
}

void GameLogic::RetryStage(bool isRefresh)
{
    _stageClock.Pause();
    InGameData->StartPath = isRefresh ? EStartPath::Refresh : EStartPath::Retry;
    App::Event->DispatchEvent(OnSelectMaskChange, false, true);
    App::Event->DispatchEvent(OnStageStart, false);
}

void GameLogic::ProcessCareerOver()
{
    if (!InGameData)
        return;
    IsGameActive = false;
    _stageClock.Pause();
    if (InGameData->GameStyle == ENumGameStyle::Classic)
        ClassicLogic::ProcessClassicDeathStage(InGameData->Mode, InGameData->Stage);
    DeleteGameData(InGameData->GameStyle);
    InGameData->CalculateStageEnd();
    StatisticsManager::LogGameLevelEnd(*InGameData, EEndPath::Fail);
    _careerOver = PlayCareerOver();
}

Task GameLogic::PlayCareerOver()
{
    std::shared_ptr<game::InGameData> game = InGameData;
    GameManager::Instance->Tiles().SetAllTileFrozeActive(true);
    co_await Seconds(1.5f);
    App::Event->DispatchEvent(OnSelectMaskChange, true, true);
    co_await Seconds(1.8f);
    if (game != InGameData)
        co_return;
    App::Event->DispatchEvent(OnSelectMaskChange, false, true);
    if (game->GameStyle == ENumGameStyle::Journey)
        RetryStage(false);
    else
    {
        EndGame(EEndPath::Fail);
        CreateGame(game->GameStyle, game->Mode, EStartPath::Play);
    }
}

ENumGameStyle GameLogic::EndGame(EEndPath path)
{
    _pendingGameContext = nullptr;
    if (!InGameData)
        return ENumGameStyle::Classic;
    if (path == EEndPath::Exit || path == EEndPath::OnlyExit)
        SaveGameData();
    if (path == EEndPath::Exit)
    {
        InGameData->CalculateStageEnd();
        StatisticsManager::LogGameLevelEnd(*InGameData, path);
    }
    IsGameActive = false;
    _stageClock.Pause();
    AudioManager::StopSoundByChannel("show_tile");
    App::UI->Close<StageResultView>();
    App::UI->Close<GameSceneView>();
    return std::exchange(InGameData, nullptr)->GameStyle;
}

std::string GameLogic::GetModeDesc(ENumGameMode mode) const
{
    switch (mode)
    {
    case ENumGameMode::Easy:
        return App::Localization->Translate("k_mode_easy");
    case ENumGameMode::Normal:
        return App::Localization->Translate("k_mode_normal");
    case ENumGameMode::Hard:
        return App::Localization->Translate("k_mode_hard");
    case ENumGameMode::SuperHard:
        return App::Localization->Translate("k_mode_super_hard");
    default:
        return {};
    }
}

} // namespace game
