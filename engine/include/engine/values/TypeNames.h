#pragma once

#include <algorithm>
#include <array>
#include <string_view>
#include <utility>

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
    return name.substr(name.rfind(':', name.find('<')) + 1);
}

namespace detail
{

// The names of the enumerators with the values from MinEnumerator on; empty where there is none.
inline constexpr int MinEnumerator = -128;
using EnumeratorNames = std::array<std::string_view, 384>;

template <auto... Values> constexpr std::string_view PrintValues()
{
    return __PRETTY_FUNCTION__; // "... [Values = <(game::Side)-1, game::Side::Left, game::Side::Right>]"
}
EnumeratorNames ParseEnumeratorNames(std::string_view printed);

template <class Enum> const EnumeratorNames& NamesOf()
{
    static_assert(requires { Enum{0}; }, "Write `enum class Side`, or `enum Side : int`, to have its names.");
    static const EnumeratorNames names = []<int... Indices>(std::integer_sequence<int, Indices...>) {
        return ParseEnumeratorNames(PrintValues<static_cast<Enum>(MinEnumerator + Indices)...>());
    }(std::make_integer_sequence<int, std::tuple_size_v<EnumeratorNames>>());
    return names;
}

// The name of an enumerator: "Left". Empty if there is none; only values from -128 to 255 are supported.
template <class Enum> std::string_view EnumName(Enum value)
{
    size_t index = size_t(static_cast<long long>(value) - MinEnumerator);
    return index < NamesOf<Enum>().size() ? NamesOf<Enum>()[index] : "";
}

// Sets `value` to the enumerator with that name. Returns false if there is none.
template <class Enum> bool FindEnum(std::string_view name, Enum& value)
{
    const EnumeratorNames& names = NamesOf<Enum>();
    auto found = std::find(names.begin(), names.end(), name);
    if (name.empty() || found == names.end())
        return false;
    value = static_cast<Enum>(found - names.begin() + MinEnumerator);
    return true;
}

} // namespace detail

} // namespace engine
