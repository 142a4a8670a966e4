#include "framework/resources/PackageManifest.h"

#include "framework/core/Names.h"
#include <algorithm>
#include <array>
#include <filesystem>
#include <openssl/evp.h>
#include <stdexcept>

namespace game
{

std::string Sha256Of(const std::string& content)
{
    std::array<unsigned char, 32> hash{};
    if (!EVP_Digest(content.data(), content.size(), hash.data(), nullptr, EVP_sha256(), nullptr))
        throw std::runtime_error("the checksum can't be made");
    std::string text;
    for (unsigned char byte : hash)
        text.append({"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]});
    return text;
}

bool PackageFile::Matches(const std::string& asset) const
{
    return (long long)asset.size() == size && Sha256Of(asset) == hash;
}

const std::string& PlainName(const std::string& name)
{
    const bool isPlain = std::ranges::all_of(name, [](unsigned char letter) {
        return (letter < 128 && std::isalnum(letter)) || letter == '.' || letter == '_' || letter == '-';
    });
    if (!isPlain || name.empty() || name.starts_with('.') || name.find("..") != name.npos)
        throw std::invalid_argument("'" + name + "' is no plain name");
    return name;
}

static void CheckPath(const std::filesystem::path& path)
{
    const bool isText =
        std::ranges::none_of(path.string(), [](unsigned char letter) { return letter < ' '; });
    const bool goesUp = std::ranges::find(path, "..") != path.end();
    if (!isText || goesUp || !path.is_relative() || !path.has_filename())
        throw std::invalid_argument("'" + path.string() + "' is no path of an asset");
}

PackageManifest ReadManifest(const std::string& json)
{
    PackageManifest manifest;
    if (JsonResult result = FromJson(json, manifest); !result || !result.error.empty())
        throw std::runtime_error("the manifest is damaged: " + result.error);
    PlainName(manifest.version);
    for (const PackageFile& file : manifest.files)
    {
        PlainName(file.name);
        CheckPath(file.path);
    }
    return manifest;
}

} // namespace game
