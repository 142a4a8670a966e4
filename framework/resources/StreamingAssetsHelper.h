#pragma once

#include <string>

namespace game::StreamingAssetsHelper
{

// Returns true if this package file ships with the application. The build lists these files in
// assets/Resources/BuildinFileManifest.json; without that list there are none.
bool FileExists(const std::string& packageName, const std::string& fileName, const std::string& fileCRC32);

} // namespace game::StreamingAssetsHelper
