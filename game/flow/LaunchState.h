#pragma once

#include "framework/App.h"
#include "game/flow/GameTypes.h"

namespace game
{

// The player is in the menu.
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
