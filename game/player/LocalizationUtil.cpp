/*
 * Turns numbers, percentages and translated terms into text for the current language. GroupDigits
 * and PercentOf look up their row of NumberFormats on each call, so a language switch takes effect
 * with the next call. ToUpper and TranslateTexts do without that table: one converts through wide
 * characters under a temporary thread locale, the other fills arguments into a looked-up term.
 */
#include "game/player/LocalizationUtil.h"

#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include <algorithm>
#include <charconv>
#include <clocale>
#include <cmath>
#include <cstdlib>
#include <cwctype>

namespace game
{

namespace
{

constexpr auto Space = "\u00A0", NarrowSpace = "\u202F"; // non-breaking spaces

// The number format of a language.
struct NumberFormat
{
    const char* language; // prefix of the language code
    const char* group = ",";
    const char* point = ".";
    const char* percent = "%";
    int minGrouped = 1000; // smaller numbers have no separators
    int groupSize = 3;     // digits per group; the last group always has three
};

// The first matching prefix wins. The row with the empty prefix matches every code, so it must
// stay last: it ends the search and keeps the dereference in CurrentNumberFormat valid.
const NumberFormat NumberFormats[]{
    {.language = "de", .group = ".", .point = ",", .percent = "\u00A0%"},
    {.language = "es", .group = ".", .point = ",", .percent = "\u00A0%", .minGrouped = 10'000},
    {.language = "fr", .group = NarrowSpace, .point = ",", .percent = "\u202F%"},
    {.language = "pt", .group = ".", .point = ","},
    {.language = "ru", .group = Space, .point = ",", .percent = "\u00A0%"},
    {.language = "hi", .groupSize = 2}, // 12,34,567
    {.language = ""},
};

const NumberFormat& CurrentNumberFormat()
{
    const std::string code = CodeOf(App::Localization->CurrentLanguage());
    return *std::ranges::find_if(NumberFormats,
                                 [&](const NumberFormat& each) { return code.starts_with(each.language); });
}

} // namespace

std::string LocalizationUtil::GroupDigits(int number)
{
    const NumberFormat& format = CurrentNumberFormat();
    std::string text = std::to_string(number);
    if (std::abs(static_cast<long long>(number)) < format.minGrouped)
        return text;
    // Without it, -123456 would get a separator at position 1, right after the minus.
    int first = number < 0; // the first digit, after the sign
    // Works from right to left, so positions still to come do not shift. In Hindi, 1234567 is cut
    // at 4, then at 2: 1234,567, then 12,34,567.
    for (int at = int(text.size()) - 3; at > first; at -= format.groupSize)
        text.insert(size_t(at), format.group);
    return text;
}

std::string LocalizationUtil::PercentOf(float part)
{
    char digits[16];
    // to_chars writes a point in any locale, so the replacement below finds one: 0.874 gives
    // 87.40, then 87,40 in German.
    char* end = std::to_chars(digits, std::end(digits), part * 100, std::chars_format::fixed, 2).ptr;
    std::string text(digits, end);
    return text.replace(text.find('.'), 1, CurrentNumberFormat().point) + CurrentNumberFormat().percent;
}

std::string LocalizationUtil::ToUpper(const std::string& text)
{
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    const locale_t before = uselocale(unicode);
    std::wstring letters(text.size(), L'\0');
    letters.resize(std::mbstowcs(letters.data(), text.c_str(), text.size()));
    std::ranges::transform(letters, letters.begin(), [](wchar_t letter) { return std::towupper(letter); });
    // MB_CUR_MAX depends on the active locale, so this must run before the old one is restored.
    std::string upperCase(letters.size() * MB_CUR_MAX, '\0');
    upperCase.resize(std::wcstombs(upperCase.data(), letters.c_str(), upperCase.size()));
    uselocale(before);
    return upperCase;
}

// Fills one placeholder after the other, so one inside an argument may be filled by a later argument.
std::string LocalizationUtil::TranslateTexts(const std::string& termKey, const std::vector<std::string>& args)
{
    std::string text = App::Localization->Translate(termKey);
    for (size_t i = 0; i < args.size(); ++i)
    {
        const std::string placeholder = Format("{{0}}", i);
        // Goes on behind the inserted text, so an argument that contains its own placeholder does
        // not loop forever.
        for (size_t at = text.find(placeholder); at != text.npos;
             at = text.find(placeholder, at + args[i].size()))
            text.replace(at, placeholder.size(), args[i]);
    }
    return text;
}

} // namespace game
