#include "game/flow/GuideLogic.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/utility/Time.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/flow/LaunchState.h"
#include "game/flow/PrefsDefines.h"
#include "game/services/StatisticsManager.h"

namespace game
{

bool GuideLogic::IsGuideCompleted() const
{
    return App::LocalStorage->GetData(PrefsDefines::GuideCompleted, false);
}

bool GuideLogic::IsGuideActive() const
{
    const auto& game = GameLogic::Instance().InGameData;
    return game && game->GameStyle == ENumGameStyle::Guide;
}

void GuideLogic::StartGuide()
{
    _fromGameStyle = {};
    _startTimeSeconds = Utility::Time::GetTimestamp();
    StatisticsManager::LogUserActionTutorialBegin();
    CreateGuideGame();
}

void GuideLogic::ForceStartGuide(ENumGameStyle gameStyle)
{
    _fromGameStyle = gameStyle;
    CreateGuideGame();
}

void GuideLogic::CreateGuideGame()
{
    if (GameLogic::Instance().CreateGame(ENumGameStyle::Guide, ENumGameMode::Guide, EStartPath::Play))
        LogKit::I("GuideLogic: Guide started.");
}

void GuideLogic::CompleteGuide(float pause)
{
    if (!IsGuideActive() || _leaving.Running())
        return;
    LogKit::I("GuideLogic: Guide completed.");
    GameLogic::Instance().IsGameActive = false;
    App::LocalStorage->SetData(PrefsDefines::GuideCompleted, true);
    App::LocalStorage->Save();
    if (!_fromGameStyle)
        StatisticsManager::LogUserActionTutorialComplete(Utility::Time::GetTimestamp() - _startTimeSeconds);
    _leaving = ReOpenPlay(pause);
}

Task GuideLogic::ReOpenPlay(float pause)
{
    co_await Seconds(pause);
    GameLogic& logic = GameLogic::Instance();
    logic.EndGame(EEndPath::OnlyExit);

    ENumGameStyle style = _fromGameStyle.value_or(ENumGameStyle::Guide);
    if (style == ENumGameStyle::Guide)
        logic.CreateGame(ENumGameStyle::Classic, ENumGameMode::Easy, EStartPath::Play);
    else if (style == ENumGameStyle::Classic && logic.HasSavedGame(style))
        logic.CreateGame(style, ENumGameMode::Continue, EStartPath::Continue);
    else if (style == ENumGameStyle::Journey && JourneyLogic::IsJourneyAvailable())
        logic.CreateJourneyGame();
    else
        App::ChangeProcedure<LaunchState>(
            {.mode = style == ENumGameStyle::Journey ? EMainBarMode::Journey : EMainBarMode::Classic});
}

} // namespace game
