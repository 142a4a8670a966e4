#pragma once

#include <optional>
#include <string>

// XOR encryption of package files: `hKey` (head) for the first quarter of the bytes, `tKey` (tail) for the
// rest. Applying it twice restores the original.
namespace game::EncryptoHTXOR
{

void XORBytes(std::string& bytes, unsigned char hKey, unsigned char tKey);

// Returns the encrypted content of a file, nullopt if it can't be read. The file itself stays unchanged.
std::optional<std::string> Encrypt(const std::string& path, unsigned char hKey, unsigned char tKey);

} // namespace game::EncryptoHTXOR
