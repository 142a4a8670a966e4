#pragma once

#include "engine/tree/Node.h"

namespace app
{

// Dumps a node and its visible descendants, one per line: name, position and size in pixels, text, sprite.
std::string DumpTree(engine::Ref<engine::Node> node);

} // namespace app
