#include "framework/resources/ResourcePackage.h"

#include "engine/assets/Assets.h"

namespace game
{

Asset::~Asset()
{
    Assets::Unload(path);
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
    std::erase_if(_assets, [](const auto& entry) { return entry.second.use_count() == 1; });
}

} // namespace game
