/*
 * Cleans, checks and compares the short strings, such as versions and file names, that the level
 * catalogs work with.
 */
#include "game/catalogs/LevelTexts.h"

#include "engine/values/Texts.h"
#include "framework/core/UsingEngine.h"
#include <algorithm>

namespace game
{

std::string GetLogValue(const std::string& text)
{
    return Trim(text).empty() ? "none" : text;
}

static bool IsControl(char letter)
{
    // Where char is signed, the bytes of non-ASCII UTF-8 letters are negative. Without the first
    // test they would count as control characters.
    return letter >= 0 && letter < ' ';
}

std::string SingleLine(std::string text)
{
    std::ranges::replace_if(text, IsControl, ' ');
    return text;
}

const char* GameStyleName(ENumGameStyle style)
{
    return style == ENumGameStyle::Journey ? "journey" : "classic";
}

bool IsSafeFileName(const std::string& name)
{
    return !name.empty() && name != "." && name != ".." && name.find_first_of("/\\") == std::string::npos &&
           std::ranges::none_of(name, IsControl);
}

int CompareConfigVersion(const std::string& left, const std::string& right)
{
    auto a = ParseNumber<long long>(left), b = ParseNumber<long long>(right);
    // By value, "10" is newer than "9"; as strings it would be older. One side that isn't a number
    // makes both compare as strings.
    return a && b ? (*a > *b) - (*a < *b) : left.compare(right);
}

} // namespace game
