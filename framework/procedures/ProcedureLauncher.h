#pragma once

#include "framework/App.h"

namespace game
{

// The first startup state: initializes the default asset package, then enters ProcedureGame.
class ProcedureLauncher : public FsmState<App>
{
private:
    void OnEnter() override;
    Task InitAsync();
};

} // namespace game
