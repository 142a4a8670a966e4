#pragma once

#include <string>
#include <string_view>

// Files as they come from outside. From any thread.
namespace game
{

std::string Packed(std::string_view content); // gzip; the same content gives the same bytes
std::string Unpacked(std::string_view file);  // throws when it is damaged

std::string HashOf(std::string_view content,
                   size_t digits); // MD5, SHA-1 or SHA-256, by the length of the result

} // namespace game
