#pragma once

#include "framework/language/ILLanguage.h"
#include "framework/language/Texts.h"

namespace game
{

// Localization: the current language and the texts in it.
class LocalizationKit
{
public:
    explicit LocalizationKit(const std::string& textFolder) : _texts(textFolder) {}

    // Selects the language of the device; English instead of Hindi, which the app has to select itself.
    void InitGameLanguage();

    void ChangeLanguage(ILLanguage language); // None selects English texts

    // Selects a language by its code in ILLanguage.cpp, "ja" or "de-DE", and dispatches
    // CHANGE_LANGUAGE_INTERNAL. Returns false if no language has exactly this code.
    bool ChangeLanguage(const std::string& language);

    std::string Translate(const std::string& termKey) const;
    bool CurrentIsRTLLanguage() const;

    ILLanguage CurrentLanguage() const { return _current; } // None until one is selected
    std::string GetLanguageStr(ILLanguage language) const;  // language code; for None that of the device

private:
    ILLanguage _current = ILLanguage::None;
    Texts _texts;
};

} // namespace game
