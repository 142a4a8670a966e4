#pragma once

#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
#include "framework/resources/ResourcePackage.h"
#include <functional>
#include <set>

namespace game
{

// Preloads assets and keeps them in memory. Each load holds the asset under a tag: its own path, or the name
// of a group that is released together. UnloadUnusedAssets frees the assets that no tag holds.
//
// If a package name is empty or unknown, the default package is used.
class ResKit : public Service
{
public:
    // Initialize a package. TryGetPackage finds it at once, but it can only be used after the task has
    // completed. If the package already exists, the task completes as soon as that is ready.
    Task InitSimulatePackage(std::string packageName);
    Task InitOfflinePackage(std::string packageName);
    Task InitHostPackage(std::string packageName, std::string generation);

    ResourcePackage* TryGetPackage(const std::string& packageName); // nullptr if missing
    ResourcePackage* GetPackage(const std::string& packageName);    // the same, but logs an error if missing
    void SetDefaultPackage(ResourcePackage* package) { _defaultPackage = package; }
    // Also aborts its running download.
    void DestroyPackage(const std::string& packageName, bool isDeleteCacheFile = false);

    // False if the asset is missing or its tag was released meanwhile. Never completes within the call.
    Future<bool> LoadAssetAsync(std::string path, std::string tag, std::string packageName = "");

    // Returns false if the asset is missing. The file is only read when the asset is first used.
    bool LoadAsset(const std::string& path, const std::string& tag, const std::string& packageName = "");

    // Return a copy of a file's content, which needs no release; nullopt if the package has no such file.
    std::optional<std::string> LoadRawData(const std::string& path, const std::string& packageName = "");
    std::optional<std::string> LoadRawText(const std::string& path, const std::string& packageName = "");
    Future<std::optional<std::string>> LoadRawDataAsync(std::string path, std::string packageName = "");
    Future<std::optional<std::string>> LoadRawTextAsync(std::string path, std::string packageName = "");

    // Releases all assets held under `tag`. With `unloadUnused`, the package's unused assets are then freed;
    // if `packageName` is unknown, none are.
    void ReleaseAsset(const std::string& tag, const std::string& packageName = "", bool unloadUnused = true);
    void UnloadUnusedAssets(ResourcePackage* package = nullptr);

    // The folder for downloaded packages. Each has a subfolder with its name.
    static std::string GetDefaultSandboxRoot();

    // Deletes what was downloaded of all packages whose names have this prefix, and aborts their running
    // downloads. Call InitHostPackage to use them again. Returns false if files can't be deleted.
    bool ClearAllCache(const std::string& packagePrefix);

    void Destroy(); // releases all tags and removes all packages

private:
    using AssetSet = std::set<std::shared_ptr<Asset>>;

    // Deletes what was downloaded of the packages for whose names `shouldDelete` returns true. Returns false if
    // that fails.
    bool DeleteDownloads(const std::function<bool(const std::string& packageName)>& shouldDelete);
    ResourcePackage* PreCheck(ResourcePackage* package) const;
    ResourcePackage* PackageWith(const std::string& path, const std::string& packageName);
    std::shared_ptr<AssetSet> AddCache(const std::string& tag, std::shared_ptr<Asset> asset);

    std::map<std::string, ResourcePackage> _packages;
    ResourcePackage* _defaultPackage = nullptr;
    std::map<std::string, std::shared_ptr<AssetSet>> _assetCache; // by tag
};

} // namespace game
