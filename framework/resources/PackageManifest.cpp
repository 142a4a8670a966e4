/*
 * Turns manifest JSON into a PackageManifest and returns it only if its version and the name, path
 * and size of each file pass their checks. The first failed check throws, so a caller never gets a
 * partly checked manifest. PackageFile::Matches compares the content of an asset with such an
 * entry.
 */
#include "framework/resources/PackageManifest.h"

#include "framework/core/UsingEngine.h"
#include "sdk/core/values/Hash.h"
#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace game
{

bool PackageFile::Matches(const std::string& asset) const
{
    return (long long)asset.size() == size && sdk::HashOf(asset, 64) == hash;
}

const std::string& CheckFileName(const std::string& name)
{
    // Bytes from 128 up are refused before std::isalnum, whose answer for them depends on the
    // locale.
    const bool isValid = std::ranges::all_of(name, [](unsigned char letter) {
        return (letter < 128 && std::isalnum(letter)) || letter == '.' || letter == '_' || letter == '-';
    });
    if (!isValid || name.empty() || name.starts_with('.') || name.find("..") != name.npos)
        throw std::invalid_argument("'" + name + "' is no valid file name");
    return name;
}

static void CheckPath(const std::filesystem::path& path)
{
    const bool isText =
        std::ranges::none_of(path.string(), [](unsigned char letter) { return letter < ' '; });
    // Compares whole path components: "a/../b" is refused, while "a..b/c" passes.
    const bool goesUp = std::ranges::find(path, "..") != path.end();
    if (!isText || goesUp || !path.is_relative() || !path.has_filename())
        throw std::invalid_argument("'" + path.string() + "' is no valid asset path");
}

PackageManifest ReadManifest(const std::string& json)
{
    // 2 GiB, or 2147483648 bytes. A file of exactly this size still passes.
    constexpr long long MaxBytes = 2ll << 30; // of a file
    PackageManifest manifest;
    if (JsonResult result = FromJson(json, manifest); !result || !result.error.empty())
        throw std::runtime_error("the manifest is damaged: " + result.error);
    CheckFileName(manifest.version);
    for (const PackageFile& file : manifest.files)
    {
        CheckFileName(file.name);
        CheckPath(file.path);
        if (file.size < 0 || file.size > MaxBytes)
            throw std::invalid_argument(Format("{0} can't have {1} bytes", file.name, file.size));
    }
    return manifest;
}

} // namespace game
