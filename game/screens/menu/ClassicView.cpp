/*
 * Offers the saved Classic game, if there is one, and the way to a new game. ShowSavedGame reads
 * the save whenever the page is shown and sets up the buttons to match. ContinueGame calls it
 * again when the save has been lost, so the page doesn't keep offering it.
 */
#include "game/screens/menu/ClassicView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/menu/ModeSelectView.h"

namespace game
{

ClassicView::ClassicView()
{
    Utility::UIButton::AddButtonListener(Child("btn_continue"), this, &ClassicView::ContinueGame);
    Utility::UIButton::AddButtonListener(Child("btn_new_game"), this, [] {
        StatisticsManager::LogUserActionNewGame(ENumGameStyle::Classic);
        App::UI->OpenAsync<ModeSelectView>();
    });
}

void ClassicView::ShowSavedGame()
{
    const GameLogic& logic = GameLogic::Instance();
    auto saved = logic.TryGetSavedGameData(ENumGameStyle::Classic);
    if (saved)
        Child("btn_continue/note")->text =
            LocalizationUtil::Translate("k_continue_desc", logic.GetModeDesc(saved->Mode), saved->Stage);
    Child("btn_continue")->Show(saved.has_value());
    Child("btn_new_game/first")->Show(!saved);
    Child("btn_new_game/second")->Show(saved.has_value());
}

// CreateGame deletes a saved game that can't be restored; then only a new game is offered.
void ClassicView::ContinueGame()
{
    GameLogic& logic = GameLogic::Instance();
    // There are three outcomes: the game starts; it doesn't start but the save is still there, so
    // the page stays as it is; or the save is gone, and the player is sent to the choice of modes.
    if (logic.CreateGame(ENumGameStyle::Classic, ENumGameMode::Continue, EStartPath::Continue) ||
        logic.HasSavedGame(ENumGameStyle::Classic))
        return;
    ShowSavedGame();
    App::UI->OpenAsync<ModeSelectView>();
}

} // namespace game
