#pragma once

#include "framework/App.h"

namespace game
{

// The first state of the program: gets the assets ready and goes on to ProcedureGame.
class ProcedureLauncher : public FsmState<App>
{
private:
    void OnEnter() override;
    Task InitAsync();
};

} // namespace game
