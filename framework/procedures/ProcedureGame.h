#pragma once

#include "framework/App.h"

namespace game
{

// Puts the game's root object into the scene, which takes over from there.
class ProcedureGame : public FsmState<App>
{
private:
    void OnEnter() override;
    Task StartUp();
};

} // namespace game
