/*
 * Lets the player dismiss the popup with its close button, the one control wired here.
 */
#include "game/screens/FreeCoinsView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"

namespace game
{

void FreeCoinsView::OnEnter()
{
    Utility::UIButton::AddButtonListener(Child("btn_Close"), this, [] { App::UI->Close<FreeCoinsView>(); });
}

} // namespace game
