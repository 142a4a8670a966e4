/*
 * Turns three buttons into a choice of difficulty: a tap ends the current game and starts a new
 * classic one in that button's mode.
 */
#include "game/screens/ModeSelectView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"

namespace game
{

void ModeSelectView::OnEnter()
{
    // The handlers copy `mode`, as the loop variable is gone by the time a button is tapped.
    for (auto [button, mode] : {std::pair{"btn_green_bg", ENumGameMode::Easy},
                                {"btn_Purple_bg", ENumGameMode::Normal},
                                {"btn_red_bg", ENumGameMode::Hard}})
        Utility::UIButton::AddButtonListener(Child(button), this, [mode] {
            GameLogic& logic = GameLogic::Instance();
            logic.EndGame(EEndPath::Success);
            logic.CreateGame(ENumGameStyle::Classic, mode, EStartPath::Play);
        });
}

} // namespace game
