#pragma once

#include "engine/core/Format.h"
#include <vector>

namespace game::LocalizationUtil
{

std::string GroupDigits(int number); // 1,240

std::string TranslateTexts(const std::string& termKey, const std::vector<std::string>& args);

// The text of that key in the player's language, with values for its {0}, {1} and so on. One that has no value
// stays as it is.
template <class... Args> std::string Translate(const std::string& termKey, const Args&... args)
{
    using engine::ToText;
    return TranslateTexts(termKey, {ToText(args)...});
}

} // namespace game::LocalizationUtil
