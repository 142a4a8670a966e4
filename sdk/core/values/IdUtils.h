#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Random ids (UUIDs), and ids derived from a name.
namespace sdk
{

namespace IdUtils
{

// A random UUID, "9b2e4c1a-...". Doesn't use the game's random generator, since the same seed must always
// deal the same boards.
std::string UuidV4();

// A UUID derived from `name`, the same on every device. Throws if `namespaceId` isn't a UUID.
std::string UuidV5(std::string_view namespaceId, std::string_view name);
std::string KivoKeyUuid(std::string_view key); // in the SDK's own namespace

// A UUID for a user id, for the device report. Empty if the id has 4 characters or fewer.
std::string BuildKivoUserUuid(std::string_view uid);

} // namespace IdUtils

} // namespace sdk
