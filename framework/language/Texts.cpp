/*
 * Reads the texts of a language from JSON assets into a single table. SetLanguage adds the
 * fallback texts while loading, so Translate needs only one lookup.
 */
#include "framework/language/Texts.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Data.h"
#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"
#include "framework/language/ILLanguage.h"
#include <set>

namespace game
{

void Texts::SetLanguage(const std::string& code)
{
    _language = code;
    _texts = Read(code);
    const std::string spoken = code.substr(0, code.find('-'));
    // merge keeps the keys that are already there, so the order sets the priority: "fr-CA" is
    // completed from "fr", then "fr-FR", then "en".
    for (const std::string& next : {spoken, CodeOf(LanguageFromLocale(spoken)), std::string("en")})
        if (next != code)
            _texts.merge(Read(next));
    if (_texts.empty())
        LogKit::W("There are no texts in " + _folder);
}

bool Texts::IsRightToLeft() const
{
    static const std::set<std::string> codes{"ar", "fa", "he", "ur"};
    return codes.contains(_language) && Assets::Has(FileOf(_language)); // else the texts are English
}

std::string Texts::Translate(const std::string& key) const
{
    auto found = _texts.find(key);
    return found == _texts.end() ? key : found->second;
}

Texts::Table Texts::Read(const std::string& code) const
{
    const std::string file = FileOf(code);
    Table table;
    // Fallback files may be absent, so a missing file gives an empty table and no log entry.
    if (!Assets::Has(file))
        return table;
    if (JsonResult result = FromJson(Assets::Bytes(file), table); !result.error.empty())
        LogKit::E(file + ": " + result.error);
    return table;
}

} // namespace game
