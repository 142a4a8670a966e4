#pragma once

#include "engine/core/Node.h"

namespace app
{

// The node and all that is visible below it, a line each: name, place and size in pixels, text, sprite.
std::string ScreenText(engine::Ref<engine::Node> node);

} // namespace app
