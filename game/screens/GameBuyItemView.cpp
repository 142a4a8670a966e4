/*
 * Makes the close button dismiss the popup by its type, so the handler needs no pointer to the
 * view.
 */
#include "game/screens/GameBuyItemView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"

namespace game
{

void GameBuyItemView::OnEnter()
{
    Utility::UIButton::AddButtonListener(Child("btn_Close"), this, [] { App::UI->Close<GameBuyItemView>(); });
}

} // namespace game
