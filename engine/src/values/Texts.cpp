/*
 * Helpers for UTF-8 text held in plain strings: trimming, changing the case of ASCII letters,
 * shortening and validation. Bytes of other characters pass through the case functions unchanged.
 */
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

bool IsUtf8(std::string_view text)
{
    for (size_t i = 0; i < text.size();)
    {
        const unsigned char first = text[i++];
        if (first < 0x80)
            continue;
        const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
        if (first < 0xC2 || first > 0xF4 || i + more > text.size())
            return false;
        // Keeps the payload bits of the first byte: 5, 4 or 3 for 1, 2 or 3 following bytes.
        unsigned code = first & (0x3F >> more);
        for (int k = 0; k < more; ++k, ++i)
        {
            if ((text[i] & 0xC0) != 0x80)
                return false;
            code = code << 6 | (text[i] & 0x3F);
        }
        constexpr unsigned Least[]{0, 0x80, 0x800, 0x10000};
        // Rejects codes written with more bytes than needed, surrogates and codes beyond Unicode.
        // E0 80 80 decodes to 0, below the 0x800 for three bytes.
        if (code < Least[more] || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000))
            return false;
    }
    return true;
}

} // namespace engine
