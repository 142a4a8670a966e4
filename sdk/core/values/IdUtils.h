#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Names that are made up, and names that are computed from others.
namespace sdk
{

namespace IdUtils
{

// Random, "9b2e4c1a-...". Not from the game's own generator: with the same seed the same boards are dealt,
// whatever else needs a name.
std::string UuidV4();

// The same for the same name, on every device. Throws when `namespaceId` is no such id.
std::string UuidV5(std::string_view namespaceId, std::string_view name);
std::string KivoKeyUuid(std::string_view key); // in the SDK's own namespace

// What stands for a player in the report of the device; empty for an id of up to 4 letters.
std::string BuildKivoUserUuid(std::string_view uid);

} // namespace IdUtils

namespace CompactFingerprint
{
std::string Hash8(std::string_view input); // 8 letters and digits: "32QVZK23"
}

namespace Murmur3
{
std::uint32_t Hash32(std::string_view input, std::uint32_t seed);
}

} // namespace sdk
