#pragma once

#include "framework/App.h"

namespace game
{

// A loading screen, and then the menu. The game starts without it.
class InitLoadingState : public FsmState<App>
{
public:
    void OnEnter() override;
};

} // namespace game
