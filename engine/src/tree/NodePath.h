#pragma once

#include "engine/tree/Node.h"

namespace engine
{

std::string PathOf(const Node& node); // "Home/Shop", without the root

// Throws an error that begins with the node's template and path. `what` follows without a space.
[[noreturn]] void ThrowError(const Node& node, const std::string& what);

} // namespace engine
