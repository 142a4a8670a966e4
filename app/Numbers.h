#pragma once

#include "engine/values/Vec2.h"
#include <optional>
#include <string_view>

// Parse numbers from user input. They return nullopt unless the whole text is valid and finite.
namespace app
{

std::optional<float> ToNumber(std::string_view text);
std::optional<engine::Vec2> ToPair(std::string_view text, char separator); // "1080x2340"

} // namespace app
