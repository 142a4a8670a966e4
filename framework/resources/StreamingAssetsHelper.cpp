/*
 * Tells whether a package file ships with the build. BuildinFiles reads the build's list into a
 * map from package and file name to checksum, and FileExists looks the file up there, without
 * opening the file itself.
 */
#include "framework/resources/StreamingAssetsHelper.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Data.h"
#include "engine/tree/Service.h"
#include "framework/core/UsingEngine.h"
#include "framework/resources/BuildinFileManifest.h"
#include <map>

namespace game
{

struct BuildinFiles
{
    std::map<std::pair<std::string, std::string>, std::string> checksums; // by package name and file name

    BuildinFiles()
    {
        BuildinFileManifest manifest;
        FromJson(Assets::Bytes("Resources/BuildinFileManifest.json"), manifest);
        // If a file is listed twice, the later checksum replaces the earlier one.
        for (const BuildinFileManifest::Element& file : manifest.BuildinFiles)
            checksums[{file.PackageName, file.FileName}] = file.FileCRC32;
    }
};

bool StreamingAssetsHelper::FileExists(const std::string& packageName, const std::string& fileName,
                                       const std::string& fileCRC32)
{
    const auto& checksums = The<BuildinFiles>().checksums;
    auto file = checksums.find({packageName, fileName});
    // A file listed with another checksum counts as absent, since it has different content under
    // the same name.
    return file != checksums.end() && file->second == fileCRC32;
}

} // namespace game
