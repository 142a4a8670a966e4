#include "engine/core/Format.h"
#include <charconv>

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

std::string ToText(double value)
{
    char text[64];
    return {text, std::to_chars(text, text + 64, float(value)).ptr};
}

std::string FormatTexts(std::string_view pattern, std::initializer_list<std::string> texts)
{
    std::string result(pattern);
    int place = 0;
    for (const std::string& text : texts)
    {
        std::string mark = "{" + std::to_string(place++) + "}";
        if (size_t at = result.find(mark); at != std::string::npos)
            result.replace(at, mark.size(), text);
    }
    return result;
}

} // namespace engine
