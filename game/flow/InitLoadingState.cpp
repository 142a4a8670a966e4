/*
 * Starts the loading phase by opening InitLoadingView. Nothing here waits for the view.
 */
#include "game/flow/InitLoadingState.h"

#include "framework/core/LogKit.h"
#include "framework/ui/UIKit.h"
#include "game/screens/common/InitLoadingView.h"

namespace game
{

void InitLoadingState::OnEnter()
{
    LogKit::I("Enter LoadingState...");
    App::UI->OpenAsync<InitLoadingView>();
}

} // namespace game
