/*
 * Keeps packages by name, and for each tag the set of assets that it holds. An Init method adds a
 * package; a load then picks it through PreCheck, gets the shared Asset of the path from it and
 * stores that under the tag with AddCache. Releasing a tag drops its set, after which the package
 * can unload what nothing else holds. Packages with a host may have downloads running, so
 * DestroyPackage and ClearAllCache also stop these with StopWork. _defaultPackage points into the
 * package map and has to be reset before its entry goes.
 */
#include "framework/resources/ResKit.h"

#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "framework/core/LogKit.h"
#include "framework/downloads/PackageDownloadMgr.h"
#include "framework/resources/GameSettingData.h"
#include "framework/resources/HostPackage.h"
#include <algorithm>

namespace game
{

static void WarnMissing(const std::string& path)
{
    LogKit::W("There is no asset " + path);
}

// Calls the callbacks of its downloads, which may load the package again at once.
static void StopWork(std::shared_ptr<HostPackage> host)
{
    // Callers first take this host out of _packages and do any deletion. A callback that loads the
    // package again then gets a new host, and the files of that one are not deleted.
    PackageDownloadMgr::Instance().AbortDownload(host->remoteServices.packageName);
    host->StopTasks(); // it may be installing the version that ships with the build
}

bool ResKit::DeleteDownloads(const std::function<bool(const std::string& packageName)>& shouldDelete)
{
    const std::string root = GetDefaultSandboxRoot();
    try
    {
        // The first error ends the loop, so after a result of false some folders may be gone while
        // others are left.
        for (const std::string& name : Files::List(root))
            if (shouldDelete(name))
            {
                LogKit::I("Delete: " + name);
                Assets::RemoveFolder(root + "/" + name);
                Files::Remove(root + "/" + name);
            }
        return true;
    }
    catch (const std::exception& error)
    {
        LogKit::Exception(error);
        return false;
    }
}

Task ResKit::InitSimulatePackage(std::string packageName)
{
    return InitOfflinePackage(std::move(packageName));
}

Task ResKit::InitOfflinePackage(std::string packageName)
{
    // An existing package is kept as it is, even if it has a host, and the task completes without
    // waiting for a frame.
    if (TryGetPackage(packageName))
        co_return;
    _packages.try_emplace(packageName, packageName);
    co_await NextFrame();
}

Task ResKit::InitHostPackage(std::string packageName, std::string generation)
{
    if (!TryGetPackage(packageName))
    {
        const GameSetting& setting = GameSettingData::Setting();
        auto host = std::make_shared<HostPackage>(
            RemoteServices{setting.GetCdnUrl(), setting.GetCdnUrlFallback(), generation, packageName});
        // The entry is added before the first co_await. A second call during Init therefore finds
        // this host and waits for the same initialization, instead of creating another host for
        // the same folder.
        _packages.try_emplace(packageName, packageName).first->second.host = host;
    }
    // There is no host if the name was first used for an offline package. The copied pointer keeps
    // the host alive during Init, even if the package is destroyed meanwhile.
    if (const std::shared_ptr<HostPackage> host = TryGetPackage(packageName)->host)
        co_await host->Init();
}

ResourcePackage* ResKit::TryGetPackage(const std::string& packageName)
{
    auto found = _packages.find(packageName);
    return found == _packages.end() ? nullptr : &found->second;
}

ResourcePackage* ResKit::GetPackage(const std::string& packageName)
{
    ResourcePackage* package = TryGetPackage(packageName);
    if (!package)
        LogKit::E("There is no package " + packageName);
    return package;
}

void ResKit::DestroyPackage(const std::string& packageName, bool isDeleteCacheFile)
{
    // The extracted node keeps the package alive until the end of this method, while lookups by
    // name no longer find it.
    auto package = _packages.extract(packageName);
    if (!package)
        return;
    // Extracting a node doesn't move the package, so the addresses can still be compared. Without
    // the reset, the pointer would dangle once the node is destroyed.
    if (_defaultPackage == &package.mapped())
        _defaultPackage = nullptr;
    if (isDeleteCacheFile)
        DeleteDownloads([&](const std::string& name) { return name == packageName; });
    if (package.mapped().host)
        StopWork(package.mapped().host); // it would replace files that the next package of this name uses
}

// Falls back to the default package. The result is nullptr only if there is neither, and that is
// logged here, so callers just return.
ResourcePackage* ResKit::PreCheck(ResourcePackage* package) const
{
    if (!package && !_defaultPackage)
        LogKit::E("需要设置默认ResourcePackage，或者传入ResourcePackage");
    return package ? package : _defaultPackage;
}

std::shared_ptr<ResKit::AssetSet> ResKit::AddCache(const std::string& tag, std::shared_ptr<Asset> asset)
{
    std::shared_ptr<AssetSet>& assets = _assetCache[tag];
    if (!assets)
        assets = std::make_shared<AssetSet>();
    // Loading a path twice under one tag adds nothing: the package returns the same pointer while
    // it keeps the asset, and a set holds it once.
    assets->insert(std::move(asset));
    return assets;
}

Future<bool> ResKit::LoadAssetAsync(std::string path, std::string tag, std::string packageName)
{
    ResourcePackage* package = PreCheck(TryGetPackage(packageName));
    if (!package)
    {
        co_await NextFrame();
        co_return false;
    }
    std::shared_ptr<Asset> asset = package->Get(path); // UnloadUnusedAssets can't free it while it loads
    // Only the tag's map entry owns the set for longer, so this pointer expires when the tag is
    // released during the load. It stays expired even if the tag is used again before the load
    // ends, as AddCache then creates a new set.
    std::weak_ptr<AssetSet> assets = AddCache(tag, asset);
    const bool found = co_await Assets::Load(path);
    if (!found)
        WarnMissing(path);
    co_return found && !assets.expired();
}

// Returns nullptr without a package, which PreCheck has logged, or without the asset, which is
// logged here.
ResourcePackage* ResKit::PackageWith(const std::string& path, const std::string& packageName)
{
    ResourcePackage* package = PreCheck(TryGetPackage(packageName));
    if (!package || Assets::Has(path))
        return package;
    WarnMissing(path);
    return nullptr;
}

bool ResKit::LoadAsset(const std::string& path, const std::string& tag, const std::string& packageName)
{
    ResourcePackage* package = PackageWith(path, packageName);
    if (package)
        AddCache(tag, package->Get(path));
    return package;
}

std::optional<std::string> ResKit::LoadRawData(const std::string& path, const std::string& packageName)
{
    const ResourcePackage* package = PreCheck(TryGetPackage(packageName));
    if (!package)
        return {};
    std::optional<std::string> content = package->Read(path);
    if (!content)
        WarnMissing(path);
    return content;
}

std::optional<std::string> ResKit::LoadRawText(const std::string& path, const std::string& packageName)
{
    std::optional<std::string> text = LoadRawData(path, packageName);
    // The mark takes three bytes in UTF-8, so a text of mark and "abc" shrinks from six bytes to
    // three.
    if (text && text->starts_with("\uFEFF")) // byte order mark, which some editors add
        text->erase(0, std::string_view("\uFEFF").size());
    return text;
}

Future<std::optional<std::string>> ResKit::LoadRawDataAsync(std::string path, std::string packageName)
{
    // Waiting first means that the caller never gets the result within its own call. The
    // parameters are taken by value because references could dangle after the wait.
    co_await NextFrame();
    co_return LoadRawData(path, packageName);
}

Future<std::optional<std::string>> ResKit::LoadRawTextAsync(std::string path, std::string packageName)
{
    co_await NextFrame();
    co_return LoadRawText(path, packageName);
}

void ResKit::ReleaseAsset(const std::string& tag, const std::string& packageName, bool unloadUnused)
{
    // This alone unloads nothing: the package's own map still refers to the assets until
    // UnloadUnused drops them.
    _assetCache.erase(tag);
    if (!unloadUnused)
        return;
    // Only an empty name stands for the default package here. An unknown one frees nothing,
    // whereas loads would fall back to the default.
    if (packageName.empty())
        UnloadUnusedAssets();
    else if (ResourcePackage* package = TryGetPackage(packageName))
        UnloadUnusedAssets(package);
}

void ResKit::UnloadUnusedAssets(ResourcePackage* package)
{
    if (ResourcePackage* checked = PreCheck(package))
        checked->UnloadUnused();
}

std::string ResKit::GetDefaultSandboxRoot()
{
    return ThisDevice().dataFolder + "/Packages";
}

bool ResKit::ClearAllCache(const std::string& packagePrefix)
{
    LogKit::I(GetDefaultSandboxRoot());
    // Holds the replaced hosts until StopWork has run for them, as the map no longer does.
    std::vector<std::shared_ptr<HostPackage>> cleared;
    for (auto& [name, package] : _packages)
        if (package.host && name.starts_with(packagePrefix))
        {
            // The new host has the same servers and generation but is not initialized, so
            // InitHostPackage has to run again. The ResourcePackage itself stays in place, which
            // keeps pointers to it valid.
            cleared.push_back(package.host);
            package.host = std::make_shared<HostPackage>(package.host->remoteServices);
        }
    const bool isDeleted =
        DeleteDownloads([&](const std::string& name) { return name.starts_with(packagePrefix); });
    // Runs after the loop over _packages, because callbacks may add packages, and after the
    // deletion, which would otherwise hit files they have just requested.
    std::ranges::for_each(cleared, StopWork);
    return isDeleted;
}

void ResKit::Destroy()
{
    _assetCache.clear();
    _defaultPackage = nullptr;
    _packages.clear();
}

} // namespace game
