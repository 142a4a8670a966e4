#pragma once

#include "engine/values/TypeNames.h"
#include <concepts>
#include <initializer_list>
#include <string>

namespace engine
{

// Converts a value to text: numbers independent of the locale, bools as True and False, enumerators by name.
std::string ToText(bool value);
std::string ToText(long long value);
std::string ToText(unsigned long long value);
std::string ToText(float value); // the shortest text that reads back as the same number
std::string ToText(double value);
inline std::string ToText(std::string_view value)
{
    return std::string(value);
}
inline std::string ToText(const char* value)
{
    return value;
}

template <class Value>
std::string ToText(Value value)
    requires std::is_integral_v<Value> || std::is_enum_v<Value>
{
    if constexpr (std::is_enum_v<Value>)
    {
        std::string_view name = detail::EnumName(value);
        return name.empty() ? ToText(static_cast<long long>(value)) : std::string(name);
    }
    else if constexpr (std::is_signed_v<Value>)
        return ToText(static_cast<long long>(value));
    else
        return ToText(static_cast<unsigned long long>(value));
}

std::string FormatTexts(std::string_view pattern, std::initializer_list<std::string> texts);

// Format("{0} of {1}", done, all). Placeholders may repeat, in any order; one without a value stays.
template <class... Values> std::string Format(std::string_view pattern, const Values&... values)
{
    return FormatTexts(pattern, {ToText(values)...});
}

} // namespace engine
