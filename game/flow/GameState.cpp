#include "game/flow/GameState.h"

#include "framework/core/LogKit.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/screens/GameSceneView.h"
#include "game/screens/InitLoadingView.h"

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
    while (App::UI->GetUI<GameSceneView>())
        co_await NextFrame();
    if (!GameLogic::Instance().IsGameEntryContextCurrent(entry))
        co_return;
    if (co_await App::UI->OpenAsync<GameSceneView>({.entry = entry}))
        App::UI->Close<InitLoadingView>();
    else
        LogKit::E("Open GameSceneView failed unexpectedly.");
}

} // namespace game
