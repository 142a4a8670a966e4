#pragma once

#include <string>

namespace sdk::Url
{

// Percent-encoded, to stand anywhere in an address. Only letters, digits and -_.~ stay as they are.
std::string Escape(const std::string& text);

} // namespace sdk::Url
