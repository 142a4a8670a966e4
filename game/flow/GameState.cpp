/*
 * Brings a pending game onto the screen: closes leftover views, opens GameSceneView and polls
 * until the entry is accepted or canceled. Whether a game exists afterwards decides between
 * staying here and going to LaunchState.
 */
#include "game/flow/GameState.h"

#include "framework/core/LogKit.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/flow/LaunchState.h"
#include "game/screens/menu/MainBarView.h"
#include "game/screens/menu/ModeSelectView.h"
#include "game/screens/play/CareerView.h"
#include "game/screens/play/GameSceneView.h"

namespace game
{

void GameState::OnEnter()
{
    LogKit::I("Enter GameState...");
    // Not awaited: the task runs on over later frames and holds its own reference to the entry.
    EnterGameScene(args.entry);
}

// Waits until the GameSceneView of the previous game and its result have closed, then opens a new one.
Task GameState::EnterGameScene(std::shared_ptr<InGameData> entry)
{
    App::UI->Close<CareerArchievementView>();
    App::UI->Close<CareerResultView>();
    App::UI->Close<ModeSelectView>();

    GameLogic& logic = GameLogic::Instance();
    // Only logged: the loop below is then skipped, and the final check picks the next state.
    if (!logic.IsGameEntryContextCurrent(entry))
        LogKit::W("GameState entry ignored because its game context is missing or expired.");
    try
    {
        while (logic.IsGameEntryContextCurrent(entry)) // until GameSceneView has accepted the entry
        {
            if (!App::UI->GetUI<GameSceneView>() && !App::UI->GetUI<CareerArchievementView>() &&
                !App::UI->GetUI<CareerResultView>())
                co_await App::UI->OpenAsync<GameSceneView>({.entry = entry});
            // Gives closing views time to disappear before the next look.
            co_await NextFrame();
        }
    }
    catch (const std::exception& error)
    {
        LogKit::E(Format("Open GameSceneView failed unexpectedly: {0}", error.what()));
        // A newer start may have replaced the entry, and that one must not be ended here.
        if (logic.IsGameEntryContextCurrent(entry))
            logic.EndGame(EEndPath::Success);
    }
    if (logic.InGameData)
        App::UI->Close<MainBarView>();
    else
        App::ChangeProcedure<LaunchState>();
}

} // namespace game
