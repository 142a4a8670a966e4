#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "framework/resources/ResourcePackage.h"
#include <set>

namespace game
{

// Loads assets ahead and keeps them loaded. Each load names a tag, under which the asset is held: its own
// path, or a group that is let go of together. An asset without any tag goes in the next unload pass.
//
// Loads that name no package, or none that exists, take the default package.
class ResKit : public Service
{
public:
    // A package can be found at once, and used when the task is done. Done already when one of that name is
    // ready.
    Task InitSimulatePackage(std::string packageName);
    Task InitOfflinePackage(std::string packageName);
    Task InitHostPackage(std::string packageName, std::string generation);

    ResourcePackage* TryGetPackage(const std::string& packageName); // none: null
    ResourcePackage* GetPackage(const std::string& packageName);    // the same, but misses it in the log
    void SetDefaultPackage(ResourcePackage* package) { _defaultPackage = package; }
    void DestroyPackage(const std::string& packageName, bool isDeleteCacheFile = false);

    // False when there is no such asset, or when its tag was released meanwhile. Never done within the call.
    Later<bool> LoadAssetAsync(std::string path, std::string tag, std::string packageName = "");

    // False when there is no such asset. It is read when it is first used.
    bool LoadAsset(const std::string& path, const std::string& tag, const std::string& packageName = "");

    // The content of a file. It is the caller's own, so there is nothing to release.
    std::optional<std::string> LoadRawData(const std::string& path, const std::string& packageName = "");
    std::optional<std::string> LoadRawText(const std::string& path, const std::string& packageName = "");
    Later<std::optional<std::string>> LoadRawDataAsync(std::string path, std::string packageName = "");
    Later<std::optional<std::string>> LoadRawTextAsync(std::string path, std::string packageName = "");

    // The package is the one whose unused assets go; when it doesn't exist, none go.
    void ReleaseAsset(const std::string& tag, const std::string& packageName = "", bool unloadUnused = true);
    void UnloadUnusedAssets(ResourcePackage* package = nullptr);

    // Where downloaded packages lie, each in a folder of its name.
    static std::string GetDefaultSandboxRoot();

    // Deletes the downloads of all packages whose names begin so. False when one can't be deleted.
    bool ClearAllCache(const std::string& packagePrefix);

    void Destroy(); // forgets all packages and tags

private:
    using Holding = std::set<std::shared_ptr<Asset>>;

    ResourcePackage* PreCheck(ResourcePackage* package) const;
    ResourcePackage* PackageWith(const std::string& path, const std::string& packageName);
    std::shared_ptr<Holding> AddCache(const std::string& tag, std::shared_ptr<Asset> asset);

    std::map<std::string, ResourcePackage> _packages;
    ResourcePackage* _defaultPackage = nullptr;
    std::map<std::string, std::shared_ptr<Holding>> _assetCache; // by tag
};

} // namespace game
