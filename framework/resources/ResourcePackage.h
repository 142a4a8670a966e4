#pragma once

#include "framework/core/UsingEngine.h"
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace game
{

class HostPackage;

// Keeps an asset loaded: the destructor unloads it.
struct Asset
{
    const std::string path;

    ~Asset();
};

// A set of assets that are installed together: a folder with the files at their asset paths. HostPackage or
// the application registers that folder with Assets::AddFolder.
class ResourcePackage
{
public:
    explicit ResourcePackage(std::string name) : packageName(std::move(name)) {}

    const std::string packageName;
    std::shared_ptr<HostPackage> host; // nullptr if the whole package ships with the build

    // Returns true if all files of a package with a `host` are on the device, and if their version is
    // `version` (nullopt: any). Logs the reason when it returns false.
    bool IsAllCache(const std::optional<std::string>& version = {}) const;

    // Returns the content of a file, nullopt if the package has none with this path. Packages without a `host`
    // share the files of the build.
    std::optional<std::string> Read(const std::string& path) const;

    std::shared_ptr<Asset> Get(const std::string& path);
    void UnloadUnused(); // unloads assets that nothing else references

private:
    std::map<std::string, std::shared_ptr<Asset>> _assets;
};

} // namespace game
