#pragma once

#include <string>

// The cipher of what the game and its server tell each other: AES-128-CBC, as Base64. Both know the key and
// the initialisation vector, 16 bytes each, which the settings of a build name as "aesKey" and "aesIv" in their
// `builtinInfo`. Throws without them, and when a text can't be decrypted.
namespace game::CryptoAES
{

std::string Encrypt(const std::string& plainText);
std::string Decrypt(const std::string& cipherText);

} // namespace game::CryptoAES
