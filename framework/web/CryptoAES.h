#pragma once

#include <string>

// Encryption of the payloads exchanged with the game server: AES-128-CBC, Base64-encoded. The key and the
// initialization vector, 16 bytes each, are the entries "aesKey" and "aesIv" of GameSetting::builtinInfo.
// Both functions throw if these are missing, and Decrypt if the text is damaged or has another key.
namespace game::CryptoAES
{

std::string Encrypt(const std::string& plainText);
std::string Decrypt(const std::string& cipherText);

} // namespace game::CryptoAES
