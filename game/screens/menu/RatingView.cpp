/*
 * Shows the SDK's rating popup inside the card and passes the stars and comment on to
 * RatingManager. The screen closes when the SDK popup reports that it has closed, not when a
 * rating arrives.
 */
#include "game/screens/menu/RatingView.h"

#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/flow/RatingManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "sdk/uikit/rating/RatingController.h"

namespace game
{

void RatingView::OnEnter()
{
    Ref<sdk::RatingController> popup = sdk::RatingController::Show(Child("card"));
    popup->rated.Connect(this, [](int stars, const std::string& comment) {
        RatingManager::Instance().ProcessResult(stars, comment);
    });
    popup->closed.Connect(this, [] { App::UI->Close<RatingView>(); });
    StatisticsManager::LogUserActionRateImp();
}

} // namespace game
