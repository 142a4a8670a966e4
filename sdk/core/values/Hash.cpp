/*
 * Turns bytes or lists of integers into hashes: OpenSSL digests written as hexadecimal text, and
 * short non-cryptographic hashes computed here with wrapping unsigned arithmetic. The functions
 * share no state, so equal input gives equal output.
 */
#include "sdk/core/values/Hash.h"

#include <bit>
#include <cstring>
#include <openssl/evp.h>
#include <ranges>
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
    // Two digits stand for one byte, so 40 digits need a buffer of 20, exactly what the chosen
    // digest writes.
    std::string hash(digits / 2, 0);
    if (!EVP_Digest(content.data(), content.size(), reinterpret_cast<unsigned char*>(hash.data()), nullptr,
                    kind, nullptr))
        throw std::runtime_error("the checksum can't be made");
    return ToHex(hash);
}

std::string CompactFingerprint::Hash8(std::string_view input)
{
    std::uint64_t hash = 0xCBF29CE484222325; // FNV-1a
    for (unsigned char byte : input)
        hash = (hash ^ byte) * 0x100000001B3;
    // Filled from the last letter with the lowest eight base 36 digits; what is left of the hash
    // is dropped, and small values keep leading zeros.
    std::string name(8, '0');
    for (char& letter : name | std::views::reverse)
    {
        letter = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ"[hash % 36];
        hash /= 36;
    }
    return name;
}

// MurmurHash3, variant x86_32.
std::uint32_t Murmur3::Hash32(std::string_view input, std::uint32_t seed)
{
    auto mixed = [](std::uint32_t block) { return std::rotl(block * 0xCC9E2D51, 15) * 0x1B873593; };
    std::uint32_t hash = seed;
    size_t at = 0;
    for (; at + 4 <= input.size(); at += 4)
    {
        std::uint32_t block;
        std::memcpy(&block, input.data() + at, 4);
        hash = std::rotl(hash ^ mixed(block), 13) * 5 + 0xE6546B64;
    }
    // The last 0 to 3 bytes, padded with zeros. With none left, mixed(0) is 0 and changes nothing.
    std::uint32_t rest = 0;
    input.copy(reinterpret_cast<char*>(&rest), 4, at);
    hash ^= mixed(rest) ^ std::uint32_t(input.size());
    hash = (hash ^ hash >> 16) * 0x85EBCA6B;
    hash = (hash ^ hash >> 13) * 0xC2B2AE35;
    return hash ^ hash >> 16;
}

static constexpr std::uint32_t Mask = 0x1FFFFFFF;

std::uint32_t HashUtils::Combine(std::uint32_t hash, std::uint32_t value)
{
    hash += value;
    // The mask keeps 29 bits; the shift to the right below can't exceed them again.
    hash = (hash + (hash << 10)) & Mask;
    return hash ^ hash >> 6;
}

std::uint32_t HashUtils::Finish(std::uint32_t hash)
{
    hash += hash << 3;
    // Bits above the 29 must go before they are shifted down into the result.
    hash ^= (hash & Mask) >> 11;
    return (hash + (hash << 15)) & Mask;
}

std::uint32_t HashUtils::HashIntList(const std::vector<int>& list)
{
    std::uint32_t hash = 0x7E370001;
    for (int value : list)
        hash = Combine(hash, std::uint32_t(value));
    return Finish(hash);
}

} // namespace sdk
