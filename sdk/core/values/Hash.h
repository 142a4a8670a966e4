#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace sdk
{

std::string ToHex(std::string_view bytes); // two lowercase digits for each byte

// Returns a checksum in lowercase hexadecimal digits. Their number selects the algorithm: 32 for MD5, 40 for
// SHA-1, 64 for SHA-256. Returns an empty string for any other number.
std::string HashOf(std::string_view content, size_t digits);

namespace CompactFingerprint
{
std::string Hash8(std::string_view input); // FNV-1a hash in base 36: "32QVZK23"
}

namespace Murmur3
{
std::uint32_t Hash32(std::string_view input, std::uint32_t seed);
}

// Combines hash values to one, from 0 to 2^29 - 1.
namespace HashUtils
{
std::uint32_t Combine(std::uint32_t hash, std::uint32_t value);
std::uint32_t Finish(std::uint32_t hash); // after the last Combine
std::uint32_t HashIntList(const std::vector<int>& list);

template <class... Objects> std::uint32_t HashObjects(const Objects&... objects)
{
    return HashIntList({int(std::hash<Objects>()(objects))...});
}
} // namespace HashUtils

} // namespace sdk
