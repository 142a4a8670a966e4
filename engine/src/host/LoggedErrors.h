#pragma once

#include <string>
#include <vector>

namespace engine::Log
{

// What Error got since the last call, for tests.
std::vector<std::string> TakeErrors();

} // namespace engine::Log
