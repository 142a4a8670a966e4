#include "game/catalogs/LevelTexts.h"

#include <charconv>
#include <optional>

namespace game
{

std::string Trimmed(const std::string& text)
{
    constexpr const char* blanks = " \t\r\n";
    size_t first = text.find_first_not_of(blanks);
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

std::string GetLogValue(const std::string& text)
{
    return Trimmed(text).empty() ? "none" : text;
}

const char* WordFor(ENumGameStyle style)
{
    return style == ENumGameStyle::Journey ? "journey" : "classic";
}

bool IsPlainName(const std::string& name)
{
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(std::string_view("/\\\0", 3)) == std::string::npos;
}

static std::optional<long long> NumberIn(const std::string& version)
{
    long long number = 0;
    const char* end = version.data() + version.size();
    auto [rest, error] = std::from_chars(version.data(), end, number);
    return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

int CompareConfigVersion(const std::string& left, const std::string& right)
{
    auto a = NumberIn(left), b = NumberIn(right);
    return a && b ? (*a > *b) - (*a < *b) : left.compare(right);
}

} // namespace game
