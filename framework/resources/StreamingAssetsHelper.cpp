#include "framework/resources/StreamingAssetsHelper.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Data.h"
#include "framework/core/Names.h"
#include "framework/resources/BuildinFileManifest.h"
#include <map>

namespace game
{

using Checksums = std::map<std::pair<std::string, std::string>, std::string>; // by package and file

static Checksums ReadManifest()
{
    BuildinFileManifest manifest;
    FromJson(Assets::Bytes("Resources/BuildinFileManifest.json"), manifest);
    Checksums checksums;
    for (const BuildinFileManifest::Element& file : manifest.BuildinFiles)
        checksums[{file.PackageName, file.FileName}] = file.FileCRC32;
    return checksums;
}

bool StreamingAssetsHelper::FileExists(const std::string& packageName, const std::string& fileName,
                                       const std::string& fileCRC32)
{
    static const Checksums checksums = ReadManifest();
    auto file = checksums.find({packageName, fileName});
    return file != checksums.end() && file->second == fileCRC32;
}

} // namespace game
