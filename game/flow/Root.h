#pragma once

#include "framework/core/Names.h"

namespace game
{

// The game's root object. It comes into the scene once the assets are ready, and starts the game: with the
// tutorial for a new player, with the menu for all others.
class Root : public Component
{
private:
    void OnStart() override;
    void ApplyStartupLanguageOverrides();
    Task StartGame();
    void StartGameProcedure();
    void EndPlayer();
    void BeginPlayer();
    void ProcessCanvasScaler();
};

} // namespace game
