#pragma once

#include <charconv>
#include <optional>
#include <string>

// For texts that come from outside: files, servers, players. The other direction is in Format.h.
namespace engine
{

std::string Trimmed(const std::string& text); // without blanks and line ends around it
std::string InSmallLetters(std::string text); // a to z, in any language of the device
std::string InCapitalLetters(std::string text);
std::string BeginningOf(std::string_view text, size_t letters); // with "..." where there are more

// The number that the whole text is: "12 coins" and " 12" are none.
template <class Number> std::optional<Number> NumberIn(std::string_view text)
{
    Number number{};
    const char* end = text.data() + text.size();
    auto [read, error] = std::from_chars(text.data(), end, number);
    return read == end && error == std::errc() ? std::optional(number) : std::nullopt;
}

} // namespace engine
