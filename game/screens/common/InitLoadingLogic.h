#pragma once

#include "framework/ui/BaseLogic.h"

namespace game
{

// The logic of InitLoadingView.
class InitLoadingLogic : public BaseLogic
{
public:
    void CompleteProgress(); // opens the main menu
};

} // namespace game
