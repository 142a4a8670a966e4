#include "framework/resources/GameSettingData.h"

#include "engine/assets/Assets.h"
#include "engine/tree/Service.h"
#include "framework/core/LogKit.h"

namespace game
{

struct LoadedSetting
{
    GameSetting setting;
    bool isLoaded = false;
};

GameSetting& GameSettingData::Setting()
{
    if (!The<LoadedSetting>().isLoaded)
        LoadSettingData();
    return The<LoadedSetting>().setting;
}

void GameSettingData::LoadSettingData()
{
    const std::string file = "Resources/GameSetting.json";
    auto& [setting, isLoaded] = The<LoadedSetting>();
    setting = {};
    JsonResult result = FromJson(Assets::Bytes(file), setting);
    isLoaded = bool(result);
    if (!Assets::Has(file))
        LogKit::E("需要在Resources创建GameSetting文件");
    else if (!result.error.empty())
        LogKit::E(file + ": " + result.error);
    if (!isLoaded)
        setting.UseDefaultPackage();
}

std::string GameSettingData::GetHost()
{
    return Setting().hostUrl;
}

std::optional<std::string> GameSettingData::GetGatewayUrl()
{
    const std::string host = GetHost();
    return host.empty() ? std::nullopt : std::optional(host + "/idle/gateway");
}

} // namespace game
