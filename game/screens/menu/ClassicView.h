#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// The Classic page of the main menu: continues the saved game or starts a new one.
class ClassicView : public Component
{
public:
    ClassicView();

private:
    void OnShow() override { ShowSavedGame(); }
    void ShowSavedGame();
    void ContinueGame();
};

} // namespace game
