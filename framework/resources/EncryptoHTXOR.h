#pragma once

#include <optional>
#include <string>

// Scrambles package files, with one key for their first quarter and another for the rest. Twice gives back
// the original. The packages are written and read with the same keys.
namespace game::EncryptoHTXOR
{

void XORBytes(std::string& bytes, unsigned char hKey, unsigned char tKey);

// The scrambled content of a file; none when it can't be read.
std::optional<std::string> Encrypt(const std::string& path, unsigned char hKey, unsigned char tKey);

} // namespace game::EncryptoHTXOR
