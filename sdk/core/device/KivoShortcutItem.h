#pragma once

#include "sdk/core/values/KivoValue.h"
#include <optional>

namespace sdk
{

enum class KivoShortcutIconType { SystemImageName, TemplateImageName, SystemIconType };

struct KivoShortcutIcon
{
    KivoShortcutIcon(KivoShortcutIconType type, std::string value); // throws for a blank value

    KivoShortcutIconType Type;
    std::string Value;
};

// A quick action on the app's icon.
struct KivoShortcutItem
{
    // Throws for a blank key or title.
    KivoShortcutItem(std::string key, std::string localizedTitle, std::string localizedSubtitle = "",
                     std::optional<KivoShortcutIcon> icon = {}, std::optional<KivoMap> userInfo = {});

    std::string Key, LocalizedTitle, LocalizedSubtitle;
    std::optional<KivoShortcutIcon> Icon;
    std::optional<KivoMap> UserInfo;
};

} // namespace sdk
