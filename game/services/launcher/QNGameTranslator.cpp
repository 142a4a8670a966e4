/*
 * Answers the SDK's questions about language and text from the game's local storage and its
 * translations. A stored region code wins over the device's language, and an empty one counts as
 * not set.
 */
#include "game/services/launcher/QNGameTranslator.h"

#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/PrefsDefines.h"

namespace game
{

std::string QNGameTranslator::GetRegionCode() const
{
    std::string stored = App::LocalStorage->GetData(PrefsDefines::RegionCode, "");
    return stored.empty() ? ThisDevice().language : stored;
}

void QNGameTranslator::SetRegionCode(const std::string& regionCode)
{
    App::LocalStorage->SetData(PrefsDefines::RegionCode, regionCode);
}

std::string QNGameTranslator::GetText(const std::string& key) const
{
    return LocalizationUtil::Translate(key);
}

} // namespace game
