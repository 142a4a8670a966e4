/*
 * Turns a device locale or a code into an ILLanguage, stores it and loads its texts. Only the
 * ChangeLanguage that takes a code dispatches the event, and it does so after the texts are
 * loaded, so listeners can translate at once.
 */
#include "framework/language/LocalizationKit.h"

#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/events/Define.h"

namespace game
{

void LocalizationKit::InitGameLanguage()
{
    ChangeLanguage(LanguageFromLocale(ThisDevice().language));
}

void LocalizationKit::ChangeLanguage(ILLanguage language)
{
    _current = language;
    std::string code = CodeOf(language);
    // For None the texts are English, but CurrentLanguage still returns None.
    _texts.SetLanguage(code.empty() ? "en" : code);
}

bool LocalizationKit::ChangeLanguage(const std::string& language)
{
    ILLanguage known = LanguageFromCode(language);
    // An unknown code leaves the current language and its texts unchanged.
    if (known == ILLanguage::None)
    {
        LogKit::W("No language has the code '" + language + "'");
        return false;
    }
    ChangeLanguage(known);
    App::Event->DispatchEvent(Define::Event::CHANGE_LANGUAGE_INTERNAL);
    return true;
}

std::string LocalizationKit::Translate(const std::string& termKey) const
{
    return _texts.Translate(termKey);
}

bool LocalizationKit::CurrentIsRTLLanguage() const
{
    return _texts.IsRightToLeft();
}

std::string LocalizationKit::GetLanguageStr(ILLanguage language) const
{
    return CodeOf(language == ILLanguage::None ? LanguageFromLocale(ThisDevice().language) : language);
}

} // namespace game
