#include "sdk/core/start/AdsProfile.h"

#include "engine/core/Texts.h"

namespace sdk
{

AdsProfile AdsProfile::SetClientBidderProfiles(std::vector<ClientBidderProfile> profiles) const
{
    std::erase_if(profiles,
                  [](const ClientBidderProfile& profile) { return engine::Trimmed(profile.Id).empty(); });
    AdsProfile changed = *this;
    changed.ClientBidderProfiles = std::move(profiles);
    return changed;
}

} // namespace sdk
