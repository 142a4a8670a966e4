#pragma once

#include <utility>
#include <vector>

namespace sdk
{

// Returns the user segments for ad targeting, each a key with its values: {{6, {12195}}, {7, {10140}}}.
std::vector<std::pair<int, std::vector<int>>> CreateSegments();

} // namespace sdk
