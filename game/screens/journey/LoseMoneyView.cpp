/*
 * Shows the stage and the missed reward of the game in args, and passes the player's choice to
 * JourneyLogic: RetryLevel or GiveUp. Neither button closes the popup here.
 */
#include "game/screens/journey/LoseMoneyView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/board/GameManager.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/player/CoinLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/journey/DifficultyStyle.h"

namespace game
{

using Utility::UIButton::AddButtonListener;

void LoseMoneyView::OnEnter()
{
    // The popup makes sense only for the game still running. This stands before the listeners and
    // before args.game is dereferenced.
    if (!GameLogic::Instance().IsRunning(args.game))
        return App::UI->Close<LoseMoneyView>();
    const InGameData& game = *args.game;
    DifficultyStyle::ShowChildFor(Child("title"), game.Mode)->Child("txt_title")->text =
        LocalizationUtil::Translate("k_journey_level_desc", game.Stage);
    ShowReward();
    // The reward is calculated again when the remote config arrives while the popup is open.
    // ShowReward only overwrites one text, so it can run any number of times.
    App::Event->AddEvent(EventDefines::OnRemoteConfigFetched, this, &LoseMoneyView::ShowReward);
    AddButtonListener(Child("btn_UseHammerCount"), this, [this] {
        StatisticsManager::LogUserActionJourneyRetryClk(args.game->StageName,
                                                        GameManager::Instance->board.GetTileCount());
        JourneyLogic::Instance().RetryLevel();
    });
    AddButtonListener(Child("btn_close"), this, [] { JourneyLogic::Instance().GiveUp(); });
}

void LoseMoneyView::ShowReward()
{
    Child("txt_CoinValue")->text =
        LocalizationUtil::GroupDigits(CoinLogic::CalculateLevelReward(args.game->Mode, false));
}

} // namespace game
