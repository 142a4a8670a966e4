/*
 * Makes a hexadecimal checksum with OpenSSL, choosing the algorithm by the number of digits
 * wanted: 32 for MD5, 40 for SHA-1, 64 for SHA-256.
 */
#include "framework/utility/Hash.h"

#include <array>
#include <openssl/evp.h>
#include <stdexcept>

namespace game
{

std::string HashOf(std::string_view content, size_t digits)
{
    const EVP_MD* kind = digits == 32   ? EVP_md5()
                         : digits == 40 ? EVP_sha1()
                         : digits == 64 ? EVP_sha256()
                                        : nullptr;
    // An unsupported length gives an empty string, not an exception.
    if (!kind)
        return {};
    std::array<unsigned char, EVP_MAX_MD_SIZE> hash{};
    unsigned length = 0;
    if (!EVP_Digest(content.data(), content.size(), hash.data(), &length, kind, nullptr))
        throw std::runtime_error("the checksum can't be made");
    std::string text;
    // High half first: the byte 0xA7 becomes "a7".
    for (unsigned i = 0; i < length; ++i)
        for (int digit : {hash[i] >> 4, hash[i] & 15})
            text += "0123456789abcdef"[digit];
    return text;
}

} // namespace game
