#pragma once

#include <string>

namespace game::Utility::Url
{

// Percent-encoded, to stand anywhere in an address. Only letters, digits and -_.~ stay as they are.
std::string Escape(const std::string& text);

} // namespace game::Utility::Url
