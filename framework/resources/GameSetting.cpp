#include "framework/resources/GameSetting.h"
#include "framework/core/LogKit.h"
#include <algorithm>

namespace game
{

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

void GameSetting::SetDefaultPackagePlayMode(const BuiltinPackageElement& element)
{
    auto& list = builtinPackageList;
    auto found = std::ranges::find(list, element.packageName, &BuiltinPackageElement::packageName);
    if (found == list.end())
        list.push_back(element);
    else
        *found = element;
}

std::optional<std::string> GameSetting::GetBuiltInInfo(const std::string& key) const
{
    auto found = std::ranges::find(builtinInfo, key, &BuiltinInfo::key);
    return found == builtinInfo.end() ? std::nullopt : std::optional(found->value);
}

} // namespace game
