#pragma once

#include <string>
#include <string_view>

namespace sdk
{

std::string HexOf(std::string_view bytes); // two small digits for each

// MD5, SHA-1 or SHA-256 in small hexadecimal digits, by how many of them there shall be: 32, 40 or 64. Empty:
// none has so many.
std::string HashOf(std::string_view content, size_t digits);

} // namespace sdk
