#pragma once

#include "game/flow/GameTypes.h"
#include <string>

// Texts as all catalogs need them.
namespace game
{

// As the log shows it: "none" when it is blank.
std::string GetLogValue(const std::string& text);

// "journey" or "classic"
const char* WordFor(ENumGameStyle style);

// Whether a version or a file name from outside may be part of a path: it leads to no other folder.
bool IsPlainName(const std::string& name);

// Above 0 when the left version is newer, 0 when they are equal. Whole numbers compare as such, other texts
// letter by letter.
int CompareConfigVersion(const std::string& left, const std::string& right);

} // namespace game
