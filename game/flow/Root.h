#pragma once

#include "framework/core/Names.h"

namespace game
{

// The game's root object. It comes into the scene once the assets are ready, and starts the game.
class Root : public Component
{
private:
    void OnStart() override;
    Task StartGame();
    void ProcessCanvasScaler();
};

} // namespace game
