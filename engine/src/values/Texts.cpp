#include "engine/values/Texts.h"

namespace engine
{

std::string Trim(const std::string& text)
{
    constexpr const char* blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(blanks);
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

// Adds `distance` to the 26 ASCII letters from `first` on.
static std::string ShiftLetters(std::string text, char first, int distance)
{
    for (char& letter : text)
        if (letter >= first && letter < first + 26)
            letter = char(letter + distance);
    return text;
}

std::string ToLowerAscii(std::string text)
{
    return ShiftLetters(std::move(text), 'A', 'a' - 'A');
}
std::string ToUpperAscii(std::string text)
{
    return ShiftLetters(std::move(text), 'a', 'A' - 'a');
}

std::string Truncate(std::string_view text, size_t maxCharacters)
{
    for (size_t i = 0; i < text.size(); ++i)
        if ((text[i] & 0xC0) != 0x80 && maxCharacters-- == 0)
            return std::string(text.substr(0, i)) + "...";
    return std::string(text);
}

} // namespace engine
