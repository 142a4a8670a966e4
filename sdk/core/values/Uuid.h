#pragma once

#include <string>

namespace sdk
{

// A random one, "9b2e4c1a-...". Not from the game's own generator: with the same seed the same boards are dealt,
// whatever else needs a name.
std::string NewUuid();

} // namespace sdk
