#pragma once

#include <string>

namespace game::VersionUtil
{

// Whether this game is older than that version: two to four numbers, as in "1.10.2". What is no version is
// logged, and nothing is older.
bool IsCurrentVersionLessThan(const std::string& targetVersion);

bool CompareVersion(const std::string& curVersion, const std::string& targetVersion); // the same for any two

} // namespace game::VersionUtil
