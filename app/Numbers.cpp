#include "app/Numbers.h"

#include <charconv>
#include <cmath>

namespace app
{

std::optional<float> ToNumber(std::string_view text)
{
    float number = 0;
    auto [end, error] = std::from_chars(text.begin(), text.end(), number);
    if (error != std::errc() || end != text.end() || !std::isfinite(number))
        return {};
    return number;
}

std::optional<engine::Vec2> ToPair(std::string_view text, char between)
{
    size_t middle = text.find(between);
    if (middle == text.npos)
        return {};
    auto first = ToNumber(text.substr(0, middle)), second = ToNumber(text.substr(middle + 1));
    if (!first || !second)
        return {};
    return engine::Vec2{*first, *second};
}

} // namespace app
