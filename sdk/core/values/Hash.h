#pragma once

#include <cstdint>
#include <string>
#include <string_view>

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

} // namespace sdk
