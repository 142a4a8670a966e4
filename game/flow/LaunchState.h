#pragma once

#include "framework/App.h"
#include "game/player/GameTypes.h"

namespace game
{

// App state while the main menu (MainBarView) is open.
class LaunchState : public FsmState<App>
{
public:
    struct Args
    {
        EMainBarMode mode = EMainBarMode::Home;
    } args;

    void OnEnter() override;
};

} // namespace game
