#include "game/services/launcher/QNGameTranslator.h"

#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/screens/LocalizationUtil.h"

namespace game
{

static constexpr auto RegionCode = "Region_Code";

std::string QNGameTranslator::GetRegionCode() const
{
    std::string stored = App::LocalStorage->GetData(RegionCode, "");
    return stored.empty() ? ThisDevice().language : stored;
}

void QNGameTranslator::SetRegionCode(const std::string& regionCode)
{
    App::LocalStorage->SetData(RegionCode, regionCode);
}

std::string QNGameTranslator::GetText(const std::string& key) const
{
    return LocalizationUtil::Translate(key);
}

} // namespace game
