#pragma once

#include "framework/language/ILLanguage.h"
#include "framework/language/Texts.h"

namespace game
{

// Which language the game speaks.
class LocalizationKit
{
public:
    explicit LocalizationKit(const std::string& textFolder) : _texts(textFolder) {}

    void InitGameLanguage(); // that of the device

    void ChangeLanguage(ILLanguage language); // None speaks English

    // By its code, as players choose it. Tells CHANGE_LANGUAGE_INTERNAL; false when the game does not know it.
    bool ChangeLanguage(const std::string& language);

    std::string Translate(const std::string& termKey) const;
    bool CurrentIsRTLLanguage() const;

    ILLanguage CurrentLanguage() const { return _current; } // None before the first choice
    std::string GetLanguageStr(ILLanguage language) const; // its code; of None: that of the device's language

private:
    ILLanguage _current = ILLanguage::None;
    Texts _texts;
};

} // namespace game
