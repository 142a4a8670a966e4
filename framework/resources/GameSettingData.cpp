#include "framework/resources/GameSettingData.h"

#include "engine/assets/Assets.h"
#include "framework/core/LogKit.h"

namespace game
{

static GameSetting setting;
static bool isLoaded = false;

GameSetting& GameSettingData::Setting()
{
    if (!isLoaded)
        LoadSettingData();
    return setting;
}

void GameSettingData::LoadSettingData()
{
    setting = {};
    isLoaded = FromJson(Assets::Bytes("Resources/GameSetting.json"), setting);
    if (!isLoaded)
        LogKit::E("需要在Resources创建GameSetting文件");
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
