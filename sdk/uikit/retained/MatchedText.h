#pragma once

#include <string>

namespace sdk
{

// The text with every place where `keyword` stands in that colour ("#RRGGBB"), for Node::text:
// `MatchedTextElement`. Upper and lower case are the same, and the text keeps its own.
std::string MatchedText(const std::string& text, const std::string& keyword, const std::string& color);

} // namespace sdk
