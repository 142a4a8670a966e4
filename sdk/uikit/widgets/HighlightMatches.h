#pragma once

#include <string>

namespace sdk
{

// Returns `text` with markup that shows each match of `keyword` in `color` ("#RRGGBB"). Ignores case.
std::string HighlightMatches(const std::string& text, const std::string& keyword, const std::string& color);

} // namespace sdk
