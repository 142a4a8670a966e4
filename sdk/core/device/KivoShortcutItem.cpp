#include "sdk/core/device/KivoShortcutItem.h"

#include "engine/values/Texts.h"
#include <stdexcept>

namespace sdk
{

static std::string CheckNotBlank(std::string text, const char* problem)
{
    if (engine::Trim(text).empty())
        throw std::invalid_argument(problem);
    return text;
}

KivoShortcutIcon::KivoShortcutIcon(KivoShortcutIconType type, std::string value)
    : Type(type), Value(CheckNotBlank(std::move(value), "Shortcut icon value cannot be empty."))
{
}

KivoShortcutItem::KivoShortcutItem(std::string key, std::string localizedTitle, std::string localizedSubtitle,
                                   std::optional<KivoShortcutIcon> icon, std::optional<KivoMap> userInfo)
    : Key(CheckNotBlank(std::move(key), "Shortcut item type cannot be empty.")),
      LocalizedTitle(CheckNotBlank(std::move(localizedTitle), "Shortcut item title cannot be empty.")),
      LocalizedSubtitle(std::move(localizedSubtitle)), Icon(std::move(icon)), UserInfo(std::move(userInfo))
{
}

} // namespace sdk
