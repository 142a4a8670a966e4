#pragma once

#include <charconv>
#include <optional>
#include <string>

// String utilities and number parsing for external input. For formatting see Format.h.
namespace engine
{

std::string Trim(const std::string& text);  // without leading and trailing whitespace
std::string ToLowerAscii(std::string text); // to lower case; only ASCII, whatever the locale
std::string ToUpperAscii(std::string text); // to upper case, likewise
std::string Truncate(std::string_view text, size_t maxCharacters); // longer texts end with "..."

// Parses a number. Returns nullopt unless the whole text is a number: "12 coins" and " 12" are not.
template <class Number> std::optional<Number> ParseNumber(std::string_view text)
{
    Number number{};
    const char* end = text.data() + text.size();
    auto [read, error] = std::from_chars(text.data(), end, number);
    return read == end && error == std::errc() ? std::optional(number) : std::nullopt;
}

bool IsUtf8(std::string_view text); // strict: no surrogates, no overlong encodings

} // namespace engine
