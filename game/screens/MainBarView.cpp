/*
 * Sets up the main menu: it asks for its background, then offers to continue a saved classic game
 * or to choose a mode for a new one.
 */
#include "game/screens/MainBarView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/EventDefines.h"
#include "game/flow/GameLogic.h"
#include "game/screens/ModeSelectView.h"

namespace game
{

void MainBarView::OnEnter()
{
    App::Event->DispatchEvent(EventDefines::OnBackgroundImageChange, 2);
    GameLogic& logic = GameLogic::Instance();
    // Hidden without a saved classic game, as its handler asks CreateGame to continue one.
    Child("btn_continue")->Show(logic.HasSavedGame(ENumGameStyle::Classic));
    // Capturing by reference works after OnEnter has returned, because `logic` refers to the
    // singleton and not to a local object.
    Utility::UIButton::AddButtonListener(Child("btn_continue"), this, [&logic] {
        logic.CreateGame(ENumGameStyle::Classic, ENumGameMode::Continue, EStartPath::Continue);
    });
    Utility::UIButton::AddButtonListener(Child("btn_new_game"), this,
                                         [] { App::UI->OpenAsync<ModeSelectView>(); });
}

} // namespace game
