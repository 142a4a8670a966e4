#pragma once

#include <utility>
#include <vector>

namespace sdk
{

// Facts about the player for whoever chooses an advertisement, each a key with its values: {{6, {12195}},
// {7, {10140}}}. It is `AdsSegmentsProvider`.
std::vector<std::pair<int, std::vector<int>>> CreateSegments();

} // namespace sdk
