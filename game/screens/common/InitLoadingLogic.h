#pragma once

#include "framework/ui/BaseLogic.h"

namespace game
{

// Where InitLoadingView leads to.
class InitLoadingLogic : public BaseLogic
{
public:
    void CompleteProgress(); // the menu
};

} // namespace game
