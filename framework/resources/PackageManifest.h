#pragma once

#include "engine/assets/Data.h"
#include <string>
#include <vector>

namespace game
{

// An asset, and the file that it comes in.
struct PackageFile
{
    std::string path; // of the asset
    std::string name; // of the file on the content server
    long long size = 0;
    std::string hash;  // SHA-256 of the asset
    std::string crc32; // by which the build's own list knows the file

    bool Matches(const std::string& asset) const;

    void Fields(auto& field)
    {
        field("path", path), field("name", name), field("size", size);
        field("hash", hash), field("crc32", crc32);
    }
};

// What one version of a package consists of.
struct PackageManifest
{
    std::string version; // empty: there is none yet
    std::vector<PackageFile> files;

    void Fields(auto& field) { field("version", version), field("files", files); }
};

// Throws when it is damaged, or when a name in it could lead out of the package's folder.
PackageManifest ReadManifest(const std::string& json);

// Can be a file, a folder and a part of an address without meaning more than that. Gives it back, or throws.
const std::string& PlainName(const std::string& name);

} // namespace game
