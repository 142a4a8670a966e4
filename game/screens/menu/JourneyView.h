#pragma once

#include "framework/core/Names.h"

namespace game
{

// The menu's page of the Journey, as long as it is locked: it says what opens it.
class JourneyView : public Component
{
private:
    void OnShow() override;
};

} // namespace game
