/*
 * Fills a banner with the score type and score from its args, plays its animation once and then
 * closes it, without any input from the player.
 */
#include "game/screens/play/ClassicTopScoreView.h"

#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/player/LocalizationUtil.h"

namespace game
{

void ClassicTopScoreView::OnEnter()
{
    Child("text_type")->text = GameLogic::Instance().GetModeScoreTypeDesc(args.type);
    Child("text_score")->text = LocalizationUtil::GroupDigits(args.score);
    ShowBriefly();
}

Task ClassicTopScoreView::ShowBriefly()
{
    co_await node.Play("pass");
    App::UI->Close<ClassicTopScoreView>();
}

} // namespace game
