/*
 * Ends the loading phase by closing the loading view and then switching the app to LaunchState.
 */
#include "game/screens/common/InitLoadingLogic.h"

#include "framework/ui/UIKit.h"
#include "game/flow/LaunchState.h"
#include "game/screens/common/InitLoadingView.h"

namespace game
{

void InitLoadingLogic::CompleteProgress()
{
    App::UI->Close<InitLoadingView>();
    App::ChangeProcedure<LaunchState>();
}

} // namespace game
