#include "sdk/core/start/AdsProfile.h"

#include "engine/values/Texts.h"

namespace sdk
{

std::vector<ClientBidderProfile> ClientBidderProfile::FromJsonList(const std::string& json)
{
    KivoValue list;
    engine::FromJson(json, list);
    std::vector<ClientBidderProfile> profiles;
    for (const KivoValue& item : list.Items())
    {
        const std::string id = engine::Trim(item["id"].ToText());
        const std::int64_t timeout = item["default_timeout_ms"].ToInt();
        const KivoMap* config = item["config"].If<KivoMap>();
        if (!id.empty())
            profiles.push_back({id, timeout > 0 ? int(std::min<std::int64_t>(timeout, 3'600'000)) : 10'000,
                                config ? *config : KivoMap()});
    }
    return profiles;
}

AdsProfile AdsProfile::SetClientBidderProfiles(std::vector<ClientBidderProfile> profiles) const
{
    std::erase_if(profiles,
                  [](const ClientBidderProfile& profile) { return engine::Trim(profile.Id).empty(); });
    AdsProfile changed = *this;
    changed.ClientBidderProfiles = std::move(profiles);
    return changed;
}

} // namespace sdk
