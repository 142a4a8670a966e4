#pragma once

#include "framework/core/UsingEngine.h"

namespace game
{

// Sets the text of its node to the translation of the setting "term", once, when it is created.
class Localize : public Component
{
public:
    Localize();
};

} // namespace game
