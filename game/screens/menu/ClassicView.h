#pragma once

#include "framework/core/Names.h"

namespace game
{

// The menu's page of Classic: the saved game, if there is one, or a new one.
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
