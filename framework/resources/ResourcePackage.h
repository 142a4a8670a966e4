#pragma once

#include "framework/core/Names.h"
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace game
{

class HostPackage;

// An asset that is kept loaded as long as this lives.
struct Asset
{
    const std::string path;

    ~Asset();
};

// Assets that come to the phone together: a folder of files, which stand in it at their asset paths. The
// host of the program names the folder to engine::Assets.
class ResourcePackage
{
public:
    explicit ResourcePackage(std::string name) : packageName(std::move(name)) {}

    const std::string packageName;
    std::shared_ptr<HostPackage> host; // none: all of it comes with the build

    // Is every file of a package with a content server on the device? A version asks for that one only. The
    // log says why it isn't so.
    bool IsAllCache(const std::optional<std::string>& version = {}) const;

    std::shared_ptr<Asset> Get(const std::string& path);
    void UnloadUnused(); // those that only this package holds

private:
    std::map<std::string, std::shared_ptr<Asset>> _assets;
};

} // namespace game
