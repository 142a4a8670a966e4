#pragma once

#include <string>

namespace game::StreamingAssetsHelper
{

// Does the application itself bring this file of a package? Its build lists them in
// assets/Resources/BuildinFileManifest.json; without that list it brings none.
bool FileExists(const std::string& packageName, const std::string& fileName, const std::string& fileCRC32);

} // namespace game::StreamingAssetsHelper
