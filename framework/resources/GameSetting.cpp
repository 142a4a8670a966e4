#include "framework/resources/GameSetting.h"

#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include <algorithm>

namespace game
{

static constexpr const char* STORAGE_CDN = "STORAGE_CDN";
static constexpr const char* STORAGE_CDN_FALLBACK = "STORAGE_CDN_FALLBACK";

const BuiltinPackageElement* GameSetting::GetDefaultPackageElement(std::string packageName) const
{
    if (packageName.empty())
        packageName = defaultPackageName;
    auto found = std::ranges::find(builtinPackageList, packageName, &BuiltinPackageElement::packageName);
    if (found != builtinPackageList.end())
        return &*found;
    LogKit::I("不存在该包名 :" + packageName);
    return nullptr;
}

bool GameSetting::HasDefaultPlayMode(const std::string& packageName) const
{
    return std::ranges::count(builtinPackageList, packageName, &BuiltinPackageElement::packageName) > 0;
}

void GameSetting::UseDefaultPackage()
{
    defaultPackageName = "DefaultPackage";
    builtinPackageList = {{.packageName = defaultPackageName}};
}

void GameSetting::SetDefaultPackagePlayMode(const BuiltinPackageElement& element)
{
    auto& list = builtinPackageList;
    auto found = std::ranges::find(list, element.packageName, &BuiltinPackageElement::packageName);
    if (found == list.end())
        list.push_back(element);
    else
        *found = element;
}

std::string GameSetting::GetCdnUrl() const
{
    return App::LocalStorage->GetData(STORAGE_CDN, cdnUrl.c_str());
}
std::string GameSetting::GetCdnUrlFallback() const
{
    return App::LocalStorage->GetData(STORAGE_CDN_FALLBACK, cdnUrlFallback.c_str());
}

void GameSetting::SetCdnUrl(const std::string& cdn)
{
    cdnUrl = cdn;
    App::LocalStorage->SetData(STORAGE_CDN, cdn);
}
void GameSetting::SetCdnUrlFallback(const std::string& cdnFallback)
{
    cdnUrlFallback = cdnFallback;
    App::LocalStorage->SetData(STORAGE_CDN_FALLBACK, cdnFallback);
}

std::optional<std::string> GameSetting::GetBuiltInInfo(const std::string& key) const
{
    auto found = std::ranges::find(builtinInfo, key, &BuiltinInfo::key);
    return found == builtinInfo.end() ? std::nullopt : std::optional(found->value);
}

} // namespace game
