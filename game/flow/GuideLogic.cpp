/*
 * Runs the tutorial from the configured steps. No step counter is kept: the current step is
 * derived from the pieces left on the board, and the hint and the input check follow from it.
 * Removals arrive through ProcessRemoval, and CompleteGuide ends the run and starts ReOpenPlay,
 * which picks what comes next. _fromGameStyle separates a replay from the first run, which alone
 * is reported to the statistics.
 */
#include "game/flow/GuideLogic.h"

#include "engine/tasks/Clock.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/board/ConfigManager.h"
#include "game/board/GameManager.h"
#include "game/board/TileGenerator.h"
#include "game/board/TileHighlightController.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/flow/LaunchState.h"
#include "game/player/EventDefines.h"
#include "game/player/PrefsDefines.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/play/GameSceneView.h"
#include <algorithm>
#include <cmath>

namespace game
{

GuideLogic::GuideLogic()
{
    if (ConfigManager::Instance().guides.empty())
        LogKit::E("GuideLogic: Guide config data is null.");
    LogKit::I(Format("GuideLogic Init... GuideCompleted: {0}", IsGuideCompleted()));
}

// Players who have cleared a stage don't get the tutorial again, even if the GuideCompleted flag is lost.
bool GuideLogic::IsGuideCompleted() const
{
    return App::LocalStorage->GetData(PrefsDefines::GuideCompleted, false) || StatisticsManager::BPlay() > 0;
}

bool GuideLogic::IsGuideActive() const
{
    const auto& game = GameLogic::Instance().InGameData;
    return game && game->GameStyle == ENumGameStyle::Guide;
}

void GuideLogic::StartGuide()
{
    // Drops the style left by an earlier replay, which would otherwise suppress the reports and
    // change where the tutorial leads.
    _fromGameStyle = {};
    _startTimeSeconds = Clock::Real();
    StatisticsManager::LogUserActionTutorialBegin();
    CreateGuideGame();
}

void GuideLogic::ForceStartGuide(ENumGameStyle gameStyle)
{
    // The running game is ended before the tutorial is created. The start time is not set here,
    // because a replay doesn't report its duration.
    GameLogic::Instance().EndGame(EEndPath::OnlyExit);
    _fromGameStyle = gameStyle;
    CreateGuideGame();
    LogKit::I("GuideLogic: Guide force started.");
}

void GuideLogic::CreateGuideGame()
{
    if (GameLogic::Instance().CreateGame(ENumGameStyle::Guide, ENumGameMode::Guide, EStartPath::Play))
        LogKit::I("GuideLogic: Guide started.");
}

Future<std::optional<TileGenerator::Stage>> GuideLogic::GenerateStage(InGameData) const
{
    LogKit::I("GuideLogic: GuideStep step0 start.");
    co_return TileGenerator::GenerateGuide();
}

static bool IsPieceOfStep(const GuideData& step, const Piece& piece)
{
    // SpriteType counts from one more than the face: SpriteType 5 matches face 4.
    return piece.face == step.SpriteType - 1;
}

// The first step whose pair is still on the board, found by its face: earlier moves may have shifted it.
const GuideData* GuideLogic::CurrentGuideStepData() const
{
    if (!IsGuideActive() || !GameManager::Instance)
        return nullptr;
    // Steps are the outer loop, so their order in the config decides, not the order of the pieces.
    // If the pair of the first step is gone, the second is returned. The pointer refers into the
    // config's list, and CheckGuideStepComplete computes the step index from it.
    for (const GuideData& step : ConfigManager::Instance().guides)
        for (const Piece* piece : GameManager::Instance->board.Pieces())
            if (IsPieceOfStep(step, *piece))
                return &step;
    return nullptr;
}

std::optional<Move> GuideLogic::CurrentMove() const
{
    if (const GuideData* step = CurrentGuideStepData())
        for (const Piece* piece : GameManager::Instance->board.Pieces())
            if (IsPieceOfStep(*step, *piece))
                if (auto move = GameManager::Instance->board.FindMove(*piece))
                    return move;
    return std::nullopt;
}

bool GuideLogic::CheckCanMove(const Piece* piece) const
{
    const std::optional<Move> move = CurrentMove();
    // Without a guided move, each tile is allowed. Otherwise, with tile 7 and partner 9, a move of
    // distance 0 accepts both, while a slide accepts only 7, the tile that has to move.
    return !move || (piece && (piece->id == move->tile || (piece->id == move->partner && !move->distance)));
}

void GuideLogic::ProcessGuideHint() const
{
    if (const std::optional<Move> move = CurrentMove())
        GameManager::Instance->Highlight().ShowHint({*move}, false);
}

void GuideLogic::CheckGuideStepComplete(const Piece& removed)
{
    const std::vector<GuideData>& steps = ConfigManager::Instance().guides;
    auto step =
        std::ranges::find_if(steps, [&](const GuideData& data) { return IsPieceOfStep(data, removed); });
    if (step != steps.end())
        LogKit::I(Format("GuideLogic: Guide step{0} finish.", step - steps.begin()));
    // Tiles that belong to no step are not reported.
    if (!_fromGameStyle && step != steps.end())
        StatisticsManager::LogUserActionTutorialStep(int(step - steps.begin()));
    // Looked up anew on the board. After the last step there is none, and CompleteGuide sends the
    // event instead.
    if (const GuideData* next = CurrentGuideStepData())
    {
        LogKit::I(Format("GuideLogic: GuideStep step{0} start.", next - steps.data()));
        App::Event->DispatchEvent(EventDefines::OnGuideStepAction);
    }
}

void GuideLogic::CompleteGuide(float pause)
{
    // A second call during the pause, such as a skip just after the board was cleared, is ignored,
    // so the completion is reported and scheduled once.
    if (!IsGuideActive() || _completion.Running())
        return;
    LogKit::I("GuideLogic: Guide completed.");
    // Blocks input during the pause that follows.
    GameLogic::Instance().IsGameActive = false;
    // Stored before the pause, so that closing the app meanwhile doesn't lose the completion.
    App::LocalStorage->SetData(PrefsDefines::GuideCompleted, true);
    App::LocalStorage->Save();
    if (!_fromGameStyle)
        StatisticsManager::LogUserActionTutorialComplete(std::llround(Clock::Real() - _startTimeSeconds));
    App::Event->DispatchEvent(EventDefines::OnGuideStepAction);
    _completion = ReOpenPlay(pause);
}

Task GuideLogic::ReOpenPlay(float pause)
{
    GameLogic& logic = GameLogic::Instance();
    // A copy, not a reference, so that IsRunning can tell whether this same game is still open
    // after each wait.
    const std::shared_ptr<InGameData> game = logic.InGameData;
    co_await Seconds(pause);
    if (logic.IsRunning(game))
        App::UI->GetUI<GameSceneView>()->node.FadeTo(0, 0.2f);
    co_await Seconds(0.5f);
    if (!logic.IsRunning(game)) // e.g. after a switch to another player
        co_return;
    logic.EndGame(EEndPath::OnlyExit);

    // After a first run the style is unset and becomes Guide, which leads to a new easy Classic
    // game. A replay from Classic continues the saved game, or opens the menu if there is none.
    ENumGameStyle style = _fromGameStyle.value_or(ENumGameStyle::Guide);
    if (style == ENumGameStyle::Guide)
        logic.CreateGame(ENumGameStyle::Classic, ENumGameMode::Easy, EStartPath::Play);
    else if (style == ENumGameStyle::Classic && logic.HasSavedGame(style))
        logic.CreateGame(style, ENumGameMode::Continue, EStartPath::Continue);
    else if (style != ENumGameStyle::Journey)
        App::ChangeProcedure<LaunchState>();
    else if (!JourneyLogic::IsJourneyAvailable() || !co_await logic.CreateJourneyGame())
        App::ChangeProcedure<LaunchState>({.mode = EMainBarMode::Journey});
}

} // namespace game
