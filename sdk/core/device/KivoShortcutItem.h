#pragma once

#include "sdk/core/values/KivoValue.h"
#include <optional>

namespace sdk
{

enum class KivoShortcutIconType { SystemImageName, TemplateImageName, SystemIconType };

struct KivoShortcutIcon
{
    KivoShortcutIcon(KivoShortcutIconType type, std::string value); // throws if the value is blank

    KivoShortcutIconType Type;
    std::string Value;
};

// A quick action in the menu of the app icon (home screen shortcut).
struct KivoShortcutItem
{
    // Throws std::invalid_argument if the key or the title is blank.
    KivoShortcutItem(std::string key, std::string localizedTitle, std::string localizedSubtitle = "",
                     std::optional<KivoShortcutIcon> icon = {}, std::optional<KivoMap> userInfo = {});

    std::string Key, LocalizedTitle, LocalizedSubtitle;
    std::optional<KivoShortcutIcon> Icon;
    std::optional<KivoMap> UserInfo;
};

} // namespace sdk
