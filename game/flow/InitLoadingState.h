#pragma once

#include "framework/App.h"

namespace game
{

// App state that shows InitLoadingView and then opens the menu. Currently unused: Root starts without it.
class InitLoadingState : public FsmState<App>
{
public:
    void OnEnter() override;
};

} // namespace game
