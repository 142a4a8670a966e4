#pragma once

#include <string>

namespace game::VersionUtil
{

// Whether the running game is older than `targetVersion`, which has two to four numbers, as in "1.10.2".
// False for an invalid version, which is logged.
bool IsCurrentVersionLessThan(const std::string& targetVersion);

// The same for any two versions: curVersion < targetVersion.
bool CompareVersion(const std::string& curVersion, const std::string& targetVersion);

} // namespace game::VersionUtil
