#pragma once

#include "engine/values/Format.h"
#include <string>

namespace game
{

// The languages that the game can identify. It has texts for some of them only.
enum class ILLanguage : int {
    None = -1,
    English,
    Chinese,
    ChineseTW,
    Japanese,
    Korean,
    French,
    German,
    Russian,
    Italian,
    Portuguese,
    Spanish,
    Dutch,
    Vietnamese,
    Turkish,
    Indonesian,
    Polish,
    Malay,
    Thai,
    Greek,
    Arabic,
    Hebrew,
    Swedish,
    Danish,
    Finnish,
    Icelandic,
    Afrikaans,
    Albanian,
    Amharic,
    Armenian,
    Azerbaijani,
    Bangla,
    Basque,
    Belarusian,
    Bulgarian,
    Burmese,
    Catalan,
    ChineseHK,
    Croatian,
    Czech,
    Estonian,
    FrenchCA,
    Galician,
    Georgian,
    Gujarati,
    Hindi,
    Hungarian,
    Kannada,
    Kazakh,
    Khmer,
    Kyrgyz,
    Lao,
    Latvian,
    Lithuanian,
    Macedonian,
    MalayMalaysia,
    Malayalam,
    Marathi,
    Mongolian,
    Nepali,
    Norwegian,
    Persian,
    PortugueseBR,
    Punjabi,
    Romanian,
    Serbian,
    Sinhala,
    Slovak,
    Slovenian,
    SpanishUS,
    Swahili,
    Tagalog,
    Tamil,
    Telugu,
    Ukrainian,
    Urdu,
    Zulu
};

using engine::ToText;
std::string ToText(ILLanguage language); // "PortugueseBR"
std::string CodeOf(ILLanguage language); // "pt-BR"; empty for None

ILLanguage LanguageFromCode(const std::string& code);     // None if the code is unknown
ILLanguage LanguageFromLocale(const std::string& locale); // best match for a device locale, else English

} // namespace game
