#pragma once

#include <optional>
#include <string>

// Reads what EncryptoHTXOR has written.
namespace game::DecryptoHTXOR
{

// Says in the log how long it took.
void XORBytes(std::string& bytes, unsigned char hKey, unsigned char tKey);

// The original content of a file; none when it can't be read.
std::optional<std::string> DecryptStream(const std::string& path, unsigned char hKey, unsigned char tKey);

} // namespace game::DecryptoHTXOR
