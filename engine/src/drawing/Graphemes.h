#pragma once

#include <string>

namespace engine
{

// Removes the last grapheme cluster: a letter with its accents, or a whole emoji. Clears invalid UTF-8.
void RemoveLastGrapheme(std::string& text);

} // namespace engine
