/*
 * Builds ready-made setting rows from a title and an icon. The two helpers fill in the fields and
 * a callback that logs, and the public functions differ only in what they pass on.
 */
#include "sdk/uikit/settings/EntranceUtil.h"

#include "sdk/core/log/Log.h"

namespace sdk
{

static EntranceSetting Entrance(const std::string& title, const std::string& icon)
{
    // The title is captured by copy, as the callback runs after this function has returned.
    return {.Name = title, .Title = title, .Leading = icon, .OnTap = [title] { Log::I(title + " clicked"); }};
}

static SwitchSetting Switch(const std::string& title, const std::string& icon, SwitchData data)
{
    return {.Name = title,
            .EnabledTitle = title,
            .Leading = icon,
            .SettingData = std::move(data),
            .OnChanged = [title](bool) { return Log::I(title + " clicked"), true; }};
}

EntranceSetting EntranceUtil::ContactUsEntranceProps()
{
    return Entrance("Contact Us", "icon_message.png");
}
EntranceSetting EntranceUtil::ShareEntranceProps()
{
    return Entrance("Share", "icon_share.png");
}
SwitchSetting EntranceUtil::SoundEffectsEntranceProps(SwitchData data)
{
    return Switch("Sound Effects", "icon_sounds_on.png", std::move(data));
}
SwitchSetting EntranceUtil::VibrationEntranceProps(SwitchData data)
{
    return Switch("Vibration", "icon_shock.png", std::move(data));
}

} // namespace sdk
