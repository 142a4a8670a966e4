#pragma once

#include <optional>
#include <string>

// Decrypts package files that EncryptoHTXOR has encrypted.
namespace game::DecryptoHTXOR
{

// Decrypts in place and logs how long it took.
void XORBytes(std::string& bytes, unsigned char hKey, unsigned char tKey);

// Returns the decrypted content of a file, nullopt if it can't be read.
std::optional<std::string> DecryptStream(const std::string& path, unsigned char hKey, unsigned char tKey);

} // namespace game::DecryptoHTXOR
