#pragma once

#include "sdk/uikit/settings/SettingItem.h"

// Rows that many apps have. A tap is only logged until the app sets OnTap or OnChanged. The icons are sprites
// of the app: "icon_message.png", "icon_share.png", "icon_sounds_on.png" and "icon_shock.png".
namespace sdk::EntranceUtil
{

EntranceSetting ContactUsEntranceProps();
EntranceSetting ShareEntranceProps();
SwitchSetting SoundEffectsEntranceProps(SwitchData data);
SwitchSetting VibrationEntranceProps(SwitchData data);

} // namespace sdk::EntranceUtil
