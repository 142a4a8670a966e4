#pragma once

#include "game/player/GameTypes.h"
#include <string>

// String functions for the level catalogs.
namespace game
{

// The text for a log message: "none" if it is blank.
std::string GetLogValue(const std::string& text);

// Replaces control characters, so that text from a server can't add lines to the log.
std::string SingleLine(std::string text);

// The name of a game style in log messages and analytics: "journey" or "classic".
const char* GameStyleName(ENumGameStyle style);

// Whether an untrusted version or file name is safe as part of a path: it can't lead to another folder, and
// has no control characters.
bool IsSafeFileName(const std::string& name);

// Positive if `left` is newer, 0 if both are equal. Integers are compared by value, others as strings.
int CompareConfigVersion(const std::string& left, const std::string& right);

} // namespace game
