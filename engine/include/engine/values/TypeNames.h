#pragma once

#include <string_view>

namespace engine
{

// The qualified name of a type, as the compiler prints it: "game::Tile".
template <class T> constexpr std::string_view FullName()
{
    std::string_view text = __PRETTY_FUNCTION__; // "... [T = game::Tile]"
    text = text.substr(text.find("T = ") + 4);
    return text.substr(0, text.find_first_of(";]"));
}

// The unqualified name of a type, which templates and error messages use: "Tile".
template <class T> constexpr std::string_view ClassName()
{
    constexpr std::string_view name = FullName<T>();
    return name.substr(name.rfind(':') + 1);
}

namespace detail
{

template <auto Value> constexpr std::string_view NameOfValue()
{
    std::string_view text = __PRETTY_FUNCTION__; // "... [Value = game::Side::Left]", or "(game::Side)7"
    text = text.substr(text.find("Value = ") + 8);
    text = text.substr(0, text.find_first_of(";]"));
    return text[0] == '(' ? "" : text.substr(text.rfind(':') + 1);
}

// The name of an enumerator: "Left". Empty if there is none; only values from 0 to 31 are supported.
template <class Enum, int Value = 0> constexpr std::string_view EnumName(Enum value)
{
    static_assert(requires { Enum{0}; }, "Write `enum class Side`, or `enum Side : int`, to have its names.");
    if constexpr (Value < 32)
        return int(value) == Value ? NameOfValue<static_cast<Enum>(Value)>()
                                   : EnumName<Enum, Value + 1>(value);
    else
        return "";
}

// Sets `value` to the enumerator with that name. Returns false if there is none.
template <class Enum> constexpr bool FindEnum(std::string_view name, Enum& value)
{
    for (int i = 0; i < 32 && !name.empty(); ++i)
        if (EnumName(static_cast<Enum>(i)) == name)
        {
            value = static_cast<Enum>(i);
            return true;
        }
    return false;
}

} // namespace detail

} // namespace engine
