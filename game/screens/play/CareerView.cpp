#include "game/screens/play/CareerView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/coins/CoinBarView.h"
#include "game/screens/menu/ModeSelectView.h"

namespace game
{

using namespace EventDefines;
using LocalizationUtil::GroupDigits;
using LocalizationUtil::PercentOf;
using LocalizationUtil::Translate;

void CareerView::OnEnter()
{
    const GameLogic& logic = GameLogic::Instance();
    Utility::UIButton::AddButtonListener(Child("btn_new_game"), this, &CareerView::StartNewGame);
    _game = logic.InGameData;
    if (!_game)
        return; // no game to show; a new one can still be started
    const InGameData& game = *_game;
    Child("txt_mode_stage")->text = Translate("k_continue_desc", logic.GetModeDesc(game.Mode), game.Stage);
    Child("txt_archievement")->text =
        Translate("k_rank_percent_desc", PercentOf(logic.GetWinPercent(game.Mode, game.Stage)));
    Child("txt_score")->text = GroupDigits(game.Score);
    Child("txt_reward")->text = GroupDigits(game.PaidCoins);
    _reward = AnimateReward(game.PaidCoins);
    if (EModeScoreType record = game.GetBreakRecordType(); record != EModeScoreType::None)
    {
        Child("txt_score_title")->text = logic.GetModeScoreTypeDesc(record);
        Child("obj_light")->Play("shine");
    }
}

// The coins are already in the balance. The coin bar counts them when they arrive.
Task CareerView::AnimateReward(int coins)
{
    App::Event->DispatchEvent(OnCoinFlyChange, coins);
    co_await Seconds(2);
    Child<CoinBarView>("obj_coin")->OpenRewardCoinFlyView(coins, Child("img_coin_01")->WorldPosition());
}

// Ignored once the next game was chosen: it is about to start.
void CareerView::StartNewGame()
{
    if (_game && !GameLogic::Instance().IsRunning(_game))
        return;
    _reward.Finish();
    StatisticsManager::LogUserActionNewGame(ENumGameStyle::Classic);
    App::UI->OpenAsync<ModeSelectView>();
}

} // namespace game
