#pragma once

#include <string>

namespace sdk::Url
{

// Percent-encodes a text for any part of a URL. Only letters, digits and -_.~ stay as they are.
std::string Escape(const std::string& text);

} // namespace sdk::Url
