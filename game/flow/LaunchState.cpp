/*
 * Opens the main menu on the tab requested in args, with None and Home first resolved to a real
 * tab.
 */
#include "game/flow/LaunchState.h"

#include "framework/core/LogKit.h"
#include "framework/ui/UIKit.h"
#include "game/flow/MainBarLogic.h"
#include "game/screens/menu/MainBarView.h"

namespace game
{

void LaunchState::OnEnter()
{
    LogKit::I("Enter LaunchState...");
    App::UI->OpenAsync<MainBarView>({.mode = MainBarLogic::ResolveMainMode(args.mode)});
}

} // namespace game
