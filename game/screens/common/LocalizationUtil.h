#pragma once

#include "engine/core/Format.h"
#include <vector>

namespace game::LocalizationUtil
{

// Numbers as the player's language writes them: 1,240 or 1.240, 87.40% or 87,40 %.
std::string GroupDigits(int number);
std::string PercentOf(float part); // of 1

std::string ToUpper(const std::string& text); // in capitals, in any alphabet

std::string TranslateTexts(const std::string& termKey, const std::vector<std::string>& args);

// The text of that key in the player's language, with values for its {0}, {1} and so on. One that has no value
// stays as it is.
template <class... Args> std::string Translate(const std::string& termKey, const Args&... args)
{
    using engine::ToText;
    return TranslateTexts(termKey, {ToText(args)...});
}

} // namespace game::LocalizationUtil
