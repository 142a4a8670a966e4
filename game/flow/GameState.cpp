#include "game/flow/GameState.h"

#include "framework/core/LogKit.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/flow/LaunchState.h"
#include "game/screens/CareerView.h"
#include "game/screens/GameSceneView.h"
#include "game/screens/MainBarView.h"
#include "game/screens/ModeSelectView.h"

namespace game
{

void GameState::OnEnter()
{
    LogKit::I("Enter GameState...");
    EnterGameScene(args.entry);
}

// The screen of the game before has to be gone, with its board.
Task GameState::EnterGameScene(std::shared_ptr<InGameData> entry)
{
    App::UI->Close<CareerArchievementView>();
    App::UI->Close<CareerResultView>();
    App::UI->Close<ModeSelectView>();
    while (App::UI->GetUI<GameSceneView>())
        co_await NextFrame();

    GameLogic& logic = GameLogic::Instance();
    if (logic.IsGameEntryContextCurrent(entry))
    {
        Ref<GameSceneView> scene = co_await App::UI->OpenAsync<GameSceneView>({.entry = entry});
        if (!scene && logic.IsGameEntryContextCurrent(entry))
        {
            LogKit::E("Open GameSceneView failed unexpectedly.");
            logic.EndGame(EEndPath::Success);
        }
    }
    if (logic.InGameData)
        App::UI->Close<MainBarView>();
    else
        App::ChangeProcedure<LaunchState>();
}

} // namespace game
