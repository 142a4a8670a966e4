#pragma once

#include "framework/App.h"
#include "game/player/InGameData.h"

namespace game
{

// App state while a game is played in GameSceneView.
class GameState : public FsmState<App>
{
public:
    struct Args
    {
        std::shared_ptr<InGameData> entry;
    } args;

    void OnEnter() override;

private:
    static Task EnterGameScene(std::shared_ptr<InGameData> entry);
};

} // namespace game
