/*
 * Opens ModeSelectView when the btn_new_game child is pressed, the same way for each view derived
 * from CareerView.
 */
#include "game/screens/CareerView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/screens/ModeSelectView.h"

namespace game
{

void CareerView::OnEnter()
{
    Utility::UIButton::AddButtonListener(Child("btn_new_game"), this,
                                         [] { App::UI->OpenAsync<ModeSelectView>(); });
}

} // namespace game
