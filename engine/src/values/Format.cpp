/*
 * Turns single values into text, and fills such texts into the numbered placeholders of a pattern.
 */
#include "engine/values/Format.h"

#include "engine/values/Texts.h"
#include <charconv>
#include <cmath>

namespace engine
{

std::string ToText(bool value)
{
    return value ? "True" : "False";
}

std::string ToText(long long value)
{
    return std::to_string(value);
}

std::string ToText(unsigned long long value)
{
    return std::to_string(value);
}

// Fixed notation (100000, not 1e+05), except for very large and very small numbers.
template <class Number> static std::string Shortest(Number value)
{
    Number size = std::abs(value);
    // The limits also keep fixed notation within the buffer: 1e300 would need 301 digits.
    bool isPlain = value == 0 || (size >= Number(1e-5) && size < Number(1e15));
    char text[64];
    char* end = std::to_chars(text, std::end(text), value,
                              isPlain ? std::chars_format::fixed : std::chars_format::scientific)
                    .ptr;
    return {text, end};
}

std::string ToText(float value)
{
    return Shortest(value);
}

std::string ToText(double value)
{
    return Shortest(value);
}

// The index in a placeholder such as "{12}"; npos if the text is not a number.
static size_t ParseIndex(std::string_view text)
{
    return ParseNumber<size_t>(text).value_or(text.npos);
}

// Cuts the pattern before each brace that opens, so a part has at most one, at its start. "{1} of
// {0}" with "a" and "b" gives "b of a". Inserted texts are not searched for placeholders.
std::string FormatTexts(std::string_view pattern, std::initializer_list<std::string> texts)
{
    std::string result;
    while (!pattern.empty())
    {
        size_t next = std::min(pattern.find('{', 1), pattern.size());
        std::string_view part = pattern.substr(0, next);
        pattern.remove_prefix(next);

        size_t close = part.find('}');
        // An index of texts.size() or more means no placeholder: unclosed braces, names and
        // numbers out of range stay in the result as written.
        size_t index =
            part[0] == '{' && close < part.size() ? ParseIndex(part.substr(1, close - 1)) : texts.size();
        if (index < texts.size())
        {
            result += texts.begin()[index];
            part.remove_prefix(close + 1);
        }
        result += part;
    }
    return result;
}

} // namespace engine
