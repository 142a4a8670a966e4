#pragma once

#include "framework/core/Names.h"

namespace game
{

// A label that always says the same, in the player's language.
class Localize : public Component
{
public:
    Localize();
};

} // namespace game
