#include "sdk/core/values/Hash.h"

#include <openssl/evp.h>
#include <stdexcept>

namespace sdk
{

std::string ToHex(std::string_view bytes)
{
    constexpr char Digits[] = "0123456789abcdef";
    std::string hex;
    for (unsigned char byte : bytes)
        (hex += Digits[byte >> 4]) += Digits[byte & 15];
    return hex;
}

std::string HashOf(std::string_view content, size_t digits)
{
    const EVP_MD* kind = digits == 32   ? EVP_md5()
                         : digits == 40 ? EVP_sha1()
                         : digits == 64 ? EVP_sha256()
                                        : nullptr;
    if (!kind)
        return {};
    std::string hash(digits / 2, 0);
    if (!EVP_Digest(content.data(), content.size(), reinterpret_cast<unsigned char*>(hash.data()), nullptr,
                    kind, nullptr))
        throw std::runtime_error("the checksum can't be made");
    return ToHex(hash);
}

} // namespace sdk
