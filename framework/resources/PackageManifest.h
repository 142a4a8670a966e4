#pragma once

#include "engine/assets/Data.h"
#include <string>
#include <vector>

namespace game
{

// An asset, and the package file that contains it.
struct PackageFile
{
    std::string path; // asset path
    std::string name; // file name on the content server
    long long size = 0;
    std::string hash;  // SHA-256 of the asset
    std::string crc32; // of the file, as in BuildinFileManifest

    bool Matches(const std::string& asset) const;

    void Fields(auto& field)
    {
        field("path", path), field("name", name), field("size", size);
        field("hash", hash), field("crc32", crc32);
    }
};

// The list of all files in one version of a package.
struct PackageManifest
{
    std::string version; // empty if no version is loaded
    std::vector<PackageFile> files;
    // The content generation that it was downloaded for, see RemoteServices. Empty if it shipped, null if an
    // old version of the app has installed it.
    std::optional<std::string> generation;

    void Fields(auto& field)
    {
        field("version", version), field("files", files), field("generation", generation);
    }
};

// Throws if the manifest is invalid or has a path that leads out of the package's folder (path traversal).
PackageManifest ReadManifest(const std::string& json);

// Returns `name` if it is safe as a file name and in a URL: letters, digits, '.', '_' and '-', without a
// leading dot or "..". Throws std::invalid_argument otherwise.
const std::string& CheckFileName(const std::string& name);

} // namespace game
