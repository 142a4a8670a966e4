#pragma once

#include "engine/core/Vec2.h"
#include <optional>
#include <string_view>

// Numbers as a user writes them. None when there is anything else in the text.
namespace app
{

std::optional<float> ToNumber(std::string_view text);
std::optional<engine::Vec2> ToPair(std::string_view text, char between); // "1080x2340"

} // namespace app
