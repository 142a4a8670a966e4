/*
 * Maps languages to names and codes, and device locales to languages. One table, indexed by the
 * enum value, serves both directions: Find reads it by position, and FindLanguage searches it and
 * turns the position back into an enum value. LanguageFromLocale goes from special rules to
 * general ones: Chinese by script or region, fixed exceptions, an exact code, the first entry with
 * the same language part, and at last English.
 */
#include "framework/language/ILLanguage.h"

#include <algorithm>
#include <map>
#include <string_view>

namespace game
{

// The views point to string literals, so a copy of an entry stays valid for the whole run.
struct Language
{
    std::string_view name, code;
};

// In the order of ILLanguage.
static constexpr Language LanguageCodeMap[] = {{"English", "en"},
                                               {"Chinese", "zh-CN"},
                                               {"ChineseTW", "zh-TW"},
                                               {"Japanese", "ja"},
                                               {"Korean", "ko"},
                                               {"French", "fr-FR"},
                                               {"German", "de-DE"},
                                               {"Russian", "ru"},
                                               {"Italian", "it-IT"},
                                               {"Portuguese", "pt-PT"},
                                               {"Spanish", "es-ES"},
                                               {"Dutch", "nl-NL"},
                                               {"Vietnamese", "vi"},
                                               {"Turkish", "tr"},
                                               {"Indonesian", "id"},
                                               {"Polish", "pl"},
                                               {"Malay", "ms"},
                                               {"Thai", "th"},
                                               {"Greek", "el"},
                                               {"Arabic", "ar"},
                                               {"Hebrew", "he"},
                                               {"Swedish", "sv-SE"},
                                               {"Danish", "da"},
                                               {"Finnish", "fi"},
                                               {"Icelandic", "is"},
                                               {"Afrikaans", "af"},
                                               {"Albanian", "sq"},
                                               {"Amharic", "am"},
                                               {"Armenian", "hy"},
                                               {"Azerbaijani", "az"},
                                               {"Bangla", "bn"},
                                               {"Basque", "eu-ES"},
                                               {"Belarusian", "be"},
                                               {"Bulgarian", "bg"},
                                               {"Burmese", "my"},
                                               {"Catalan", "ca"},
                                               {"ChineseHK", "zh-HK"},
                                               {"Croatian", "hr"},
                                               {"Czech", "cs"},
                                               {"Estonian", "et"},
                                               {"FrenchCA", "fr-CA"},
                                               {"Galician", "gl-ES"},
                                               {"Georgian", "ka"},
                                               {"Gujarati", "gu"},
                                               {"Hindi", "hi"},
                                               {"Hungarian", "hu"},
                                               {"Kannada", "kn"},
                                               {"Kazakh", "kk"},
                                               {"Khmer", "km"},
                                               {"Kyrgyz", "ky"},
                                               {"Lao", "lo"},
                                               {"Latvian", "lv"},
                                               {"Lithuanian", "lt"},
                                               {"Macedonian", "mk"},
                                               {"MalayMalaysia", "ms-MY"},
                                               {"Malayalam", "ml"},
                                               {"Marathi", "mr"},
                                               {"Mongolian", "mn"},
                                               {"Nepali", "ne"},
                                               {"Norwegian", "nb"},
                                               {"Persian", "fa"},
                                               {"PortugueseBR", "pt-BR"},
                                               {"Punjabi", "pa"},
                                               {"Romanian", "ro"},
                                               {"Serbian", "sr"},
                                               {"Sinhala", "si"},
                                               {"Slovak", "sk"},
                                               {"Slovenian", "sl"},
                                               {"SpanishUS", "es-US"},
                                               {"Swahili", "sw"},
                                               {"Tagalog", "tl"},
                                               {"Tamil", "ta"},
                                               {"Telugu", "te"},
                                               {"Ukrainian", "uk"},
                                               {"Urdu", "ur"},
                                               {"Zulu", "zu"}};
// Catches an entry that was added to only one of the enum and the table. It does not check the
// order, so insert a language at the same place in both, and keep Zulu last.
static_assert(std::size(LanguageCodeMap) == size_t(ILLanguage::Zulu) + 1);

static Language Find(ILLanguage language)
{
    // None is -1, which becomes the largest size_t, so a single comparison rejects it together
    // with values past the end.
    size_t place = size_t(language);
    return place < std::size(LanguageCodeMap) ? LanguageCodeMap[place] : Language{"None", ""};
}

// Gives "None" for None and for values outside the table.
std::string ToText(ILLanguage language)
{
    return std::string(Find(language).name);
}

// The empty code of None is what LocalizationKit::ChangeLanguage tests for before it uses "en".
std::string CodeOf(ILLanguage language)
{
    return std::string(Find(language).code);
}

// The first match in table order wins. Its offset from the start of the table is the enum value:
// "ja" is at offset 3, which is Japanese.
template <class Test> static ILLanguage FindLanguage(Test test)
{
    auto found = std::find_if(std::begin(LanguageCodeMap), std::end(LanguageCodeMap), test);
    return found == std::end(LanguageCodeMap) ? ILLanguage::None : ILLanguage(found - LanguageCodeMap);
}

// The whole code must match, including case: "pt-BR" gives PortugueseBR, but "pt" and "pt-br" give
// None.
ILLanguage LanguageFromCode(const std::string& code)
{
    return FindLanguage([&](const Language& language) { return language.code == code; });
}

// A script outweighs a region: "zh-Hans-HK" is not traditional although it contains "HK", while
// "zh-HK", which names no script, is.
static bool IsTraditionalChinese(const std::string& locale)
{
    auto says = [&](const char* part) { return locale.find(part) != std::string::npos; };
    return says("Hant") || (!says("Hans") && (says("TW") || says("HK") || says("MO")));
}

ILLanguage LanguageFromLocale(const std::string& locale)
{
    using enum ILLanguage;
    // The keys are language parts, so an exception holds for every region: "hi-IN" gives English,
    // and "no-NO" gives Norwegian, whose own code is "nb".
    static const std::map<std::string, ILLanguage> exceptions{
        {"hi", English}, {"nn", Norwegian},  {"no", Norwegian},
        {"sh", Serbian}, {"in", Indonesian}, {"iw", Hebrew}}; // in, iw: old codes that Android uses

    // Without a '-', find returns npos and substr keeps the whole locale, so "ja" stays "ja".
    std::string spoken = locale.substr(0, locale.find('-'));
    // Chinese has to be settled first. "zh-Hant-TW" equals no code in the table, and the search by
    // language part would give Chinese, the first "zh" entry. ChineseHK is never returned from
    // here: "zh-HK" gives ChineseTW.
    if (spoken == "zh")
        return IsTraditionalChinese(locale) ? ChineseTW : Chinese;
    // Must come before the exact match, which would find "hi" in the table and return Hindi.
    if (auto exception = exceptions.find(spoken); exception != exceptions.end())
        return exception->second;
    // Keeps regional variants apart: "fr-CA" gives FrenchCA here, while the search below would
    // stop at French.
    if (ILLanguage exact = LanguageFromCode(locale); exact != None)
        return exact;
    // Compares only the parts before the '-'. "es-MX" has no entry of its own and gets Spanish,
    // because "es-ES" stands before "es-US" in the table.
    ILLanguage close = FindLanguage(
        [&](const Language& language) { return language.code.substr(0, language.code.find('-')) == spoken; });
    // No entry is close if the table lacks the language, as for "eo", or if the locale is empty.
    return close == None ? English : close;
}

} // namespace game
