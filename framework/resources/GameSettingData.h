#pragma once

#include "framework/resources/GameSetting.h"

// Access to the build config, GameSetting.json.
namespace game::GameSettingData
{

// Loaded on first use. If the file is missing or invalid, returns defaults and tries again at the next call.
GameSetting& Setting();
void LoadSettingData(); // reloads the file

std::string GetHost();
std::optional<std::string> GetGatewayUrl(); // nullopt if hostUrl is empty

} // namespace game::GameSettingData
