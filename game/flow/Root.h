#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// The game's root component, created when the assets are ready. Starts the SDK and the services, then opens
// the tutorial for new players or the main menu.
class Root : public Component
{
private:
    void OnStart() override;
    void OnDestroy() override;
    void ApplyStartupLanguageOverrides();
    Task StartGame();
    Task StartSdkOnlyMode();
    void StartGameProcedure();
    void OnPlayerLeaving();
    void OnPlayerChanged();
    void ProcessCanvasScaler();
};

} // namespace game
