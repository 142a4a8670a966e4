/*
 * Turns text into finite floats, where one bad half makes a whole pair invalid.
 */
#include "app/Numbers.h"

#include "engine/values/Texts.h"
#include <cmath>

namespace app
{

std::optional<float> ToNumber(std::string_view text)
{
    const std::optional<float> number = engine::ParseNumber<float>(text);
    return number && std::isfinite(*number) ? number : std::nullopt;
}

std::optional<engine::Vec2> ToPair(std::string_view text, char separator)
{
    // Splits at the first separator: "1x2x3" becomes "1" and "2x3", and the latter is no number.
    size_t middle = text.find(separator);
    if (middle == text.npos)
        return {};
    auto first = ToNumber(text.substr(0, middle)), second = ToNumber(text.substr(middle + 1));
    if (!first || !second)
        return {};
    return engine::Vec2{*first, *second};
}

} // namespace app
