#pragma once

#include "framework/resources/GameSetting.h"

// The settings of this build.
namespace game::GameSettingData
{

// Read when they are first asked for. While their file is missing they are empty, and each call looks again.
GameSetting& Setting();
void LoadSettingData(); // anew

std::string GetHost();
std::optional<std::string> GetGatewayUrl(); // none without a host

} // namespace game::GameSettingData
