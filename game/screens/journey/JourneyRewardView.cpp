#include "game/screens/journey/JourneyRewardView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/screens/coins/CoinBarView.h"

namespace game
{

void JourneyRewardView::OnEnter()
{
    Utility::UIButton::AddButtonListener(Child("btn_claim"), this, [this] {
        args.reward.SendReward();
        App::UI->Close<JourneyRewardView>(args.callback);
    });
}

} // namespace game
