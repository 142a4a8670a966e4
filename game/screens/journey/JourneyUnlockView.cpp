/*
 * Logs that the popup was shown and, on leaving, which button was used. The close button only
 * closes the popup, so whatever runs behind it goes on. btn_Continue also ends the current game
 * and starts LaunchState on the Journey page.
 */
#include "game/screens/journey/JourneyUnlockView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/flow/LaunchState.h"
#include "game/player/reports/StatisticsManager.h"

namespace game
{

using Utility::UIButton::AddButtonListener;

void JourneyUnlockView::OnEnter()
{
    StatisticsManager::LogJourneyImp();
    AddButtonListener(Child("btn_close"), this, [] {
        StatisticsManager::LogJourneyClose("close");
        App::UI->Close<JourneyUnlockView>();
    });
    AddButtonListener(Child("btn_Continue"), this, [] {
        StatisticsManager::LogJourneyClose("go");
        App::UI->Close<JourneyUnlockView>();
        GameLogic::Instance().EndGame(EEndPath::Exit);
        App::ChangeProcedure<LaunchState>({.mode = EMainBarMode::Journey});
    });
}

} // namespace game
