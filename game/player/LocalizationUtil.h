#pragma once

#include "engine/values/Format.h"
#include <vector>

namespace game::LocalizationUtil
{

// Format numbers for the current language: 1,240 or 1.240, 87.40% or 87,40 %.
std::string GroupDigits(int number);
std::string PercentOf(float part); // `part` is from 0 to 1

std::string ToUpper(const std::string& text); // converts UTF-8 text to upper case, in any alphabet

std::string TranslateTexts(const std::string& termKey, const std::vector<std::string>& args);

// The text for `termKey` in the current language, with {0}, {1} and so on replaced by the arguments. A
// placeholder without an argument stays as it is.
template <class... Args> std::string Translate(const std::string& termKey, const Args&... args)
{
    using engine::ToText;
    return TranslateTexts(termKey, {ToText(args)...});
}

} // namespace game::LocalizationUtil
