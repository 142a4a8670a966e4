/*
 * Hands out one shared Asset per path and reads the files of a package, through its host if it has
 * one and from the build otherwise. An Asset unloads its path when the last reference to it goes.
 * The package keeps one reference itself, so that happens in UnloadUnused or after the package is
 * destroyed.
 */
#include "framework/resources/ResourcePackage.h"

#include "engine/assets/Assets.h"
#include "framework/core/LogKit.h"
#include "framework/resources/HostPackage.h"
#include "framework/resources/ResKit.h"

namespace game
{

Asset::~Asset()
{
    Assets::Unload(path);
}

// The checks run in this order because the version can only be compared once there is a host with
// an installed version.
bool ResourcePackage::IsAllCache(const std::optional<std::string>& version) const
{
    std::string fault;
    if (!host)
        fault = "IsAllCache只能在Host模式使用";
    else if (host->GetPackageVersion().empty())
        fault = "不存在资源包 " + packageName;
    else if (version && *version != host->GetPackageVersion())
        fault = "版本号不同";
    if (!fault.empty())
    {
        LogKit::E(fault);
        return false;
    }
    if (host->IsComplete())
        return true;
    LogKit::I("持久化目录未全部缓存");
    LogKit::I("streaming未全部缓存"); // HostPackage would have copied the files from there
    return false;
}

std::optional<std::string> ResourcePackage::Read(const std::string& path) const
{
    if (host)
        return host->Read(path);
    return Assets::BytesOutside(ResKit::GetDefaultSandboxRoot(), path);
}

std::shared_ptr<Asset> ResourcePackage::Get(const std::string& path)
{
    std::shared_ptr<Asset>& asset = _assets[path];
    if (!asset)
        asset = std::make_shared<Asset>(path);
    return asset;
}

void ResourcePackage::UnloadUnused()
{
    // A count of 1 is the reference in this map. An asset held under two tags has 3, and is
    // unloaded only after both are released.
    std::erase_if(_assets, [](const auto& entry) { return entry.second.use_count() == 1; });
}

} // namespace game
