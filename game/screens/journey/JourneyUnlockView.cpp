#include "game/screens/journey/JourneyUnlockView.h"

#include "game/flow/GameLogic.h"
#include "game/flow/LaunchState.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/common/Popup.h"

namespace game
{

void JourneyUnlockView::OnEnter()
{
    StatisticsManager::LogJourneyImp();
    CloseOnTap(this, [] { StatisticsManager::LogJourneyClose("close"); });
    Utility::UIButton::AddButtonListener(Child("btn_Continue"), this, [] {
        StatisticsManager::LogJourneyClose("go");
        App::UI->Close<JourneyUnlockView>();
        GameLogic::Instance().EndGame(EEndPath::Exit);
        App::ChangeProcedure<LaunchState>({.mode = EMainBarMode::Journey});
    });
}

} // namespace game
