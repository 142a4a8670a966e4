/*
 * Turns text into the Base64 form of its ciphertext and back. Encrypt sends the text through Apply
 * and then ToBase64; Decrypt starts with FromBase64 and ends with Apply. Apply serves both
 * directions and reads the key and the initialization vector from the settings on each call, so
 * nothing is kept between calls.
 */
#include "framework/web/CryptoAES.h"

#include "framework/resources/GameSettingData.h"
#include <memory>
#include <openssl/evp.h>
#include <stdexcept>

namespace game
{

static const unsigned char* BytesOf(const std::string& text)
{
    return reinterpret_cast<const unsigned char*>(text.data());
}
static unsigned char* BytesOf(std::string& text)
{
    return reinterpret_cast<unsigned char*>(text.data());
}

static std::string ToBase64(const std::string& bytes)
{
    // Each started group of 3 bytes becomes 4 characters: 16 bytes give 18 / 3 * 4 = 24, plus 1.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0'); // EVP_EncodeBlock adds a terminating '\0'
    text.resize(size_t(EVP_EncodeBlock(BytesOf(text), BytesOf(bytes), int(bytes.size()))));
    return text;
}

static std::string FromBase64(const std::string& text)
{
    constexpr auto letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    // Without padding, `find_first_not_of` returns npos; `min` turns that into the end of the
    // text, as `substr` throws beyond it.
    const std::string padding = text.substr(std::min(text.size(), text.find_first_not_of(letters)));
    if (text.size() % 4 != 0 || !(padding.empty() || padding == "=" || padding == "=="))
        throw std::runtime_error("the encrypted text is no valid Base64");
    std::string bytes(text.size() / 4 * 3, '\0');
    EVP_DecodeBlock(BytesOf(bytes), BytesOf(text), int(text.size()));
    // EVP_DecodeBlock writes 3 bytes for each group and counts a '=' as zero bits: "QQ==" yields 3
    // bytes, of which 1 remains.
    bytes.resize(bytes.size() - padding.size());
    return bytes;
}

static std::string ReadAesSecret(const std::string& name)
{
    const std::string secret = GameSettingData::Setting().GetBuiltInInfo(name).value_or("");
    if (secret.size() != 16)
        throw std::runtime_error("builtinInfo in GameSetting.json has no " + name + " of 16 bytes");
    return secret;
}

enum class Direction { Decrypt, Encrypt }; // the values that EVP_CipherInit_ex expects

static std::string Apply(Direction direction, const std::string& text)
{
    const std::string key = ReadAesSecret("aesKey"), start = ReadAesSecret("aesIv");
    std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> cipher(EVP_CIPHER_CTX_new(),
                                                                      EVP_CIPHER_CTX_free);
    // Encryption pads to a full block of 16, and a text that fills its last block gets another
    // one: 16 bytes become 32.
    std::string result(text.size() + 16, '\0');
    int length = 0, rest = 0;
    if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_128_cbc(), nullptr, BytesOf(key), BytesOf(start),
                           int(direction)) ||
        !EVP_CipherUpdate(cipher.get(), BytesOf(result), &length, BytesOf(text), int(text.size())) ||
        !EVP_CipherFinal_ex(cipher.get(), BytesOf(result) + length, &rest))
        throw std::runtime_error("the text can't be decrypted: it is damaged, or has another key");
    // Both calls report what they wrote. Decryption drops the padding, so the sum can be smaller
    // than the input.
    result.resize(size_t(length + rest));
    return result;
}

std::string CryptoAES::Encrypt(const std::string& plainText)
{
    return ToBase64(Apply(Direction::Encrypt, plainText));
}

std::string CryptoAES::Decrypt(const std::string& cipherText)
{
    const std::string text = Apply(Direction::Decrypt, FromBase64(cipherText));
    const std::string byteOrderMark = "\xEF\xBB\xBF";
    return text.starts_with(byteOrderMark) ? text.substr(byteOrderMark.size()) : text;
}

} // namespace game
