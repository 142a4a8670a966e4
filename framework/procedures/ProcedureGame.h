#pragma once

#include "framework/App.h"

namespace game
{

// The last startup state: adds the game's root template to the scene, which runs the game from then on.
class ProcedureGame : public FsmState<App>
{
private:
    void OnEnter() override;
    Task StartUp();
};

} // namespace game
