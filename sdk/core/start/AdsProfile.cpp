#include "sdk/core/start/AdsProfile.h"

namespace sdk
{

AdsProfile AdsProfile::SetClientBidderProfiles(std::vector<ClientBidderProfile> profiles) const
{
    std::erase_if(profiles, [](const ClientBidderProfile& profile) {
        return profile.Id.find_first_not_of(" \t\r\n") == std::string::npos;
    });
    AdsProfile changed = *this;
    changed.ClientBidderProfiles = std::move(profiles);
    return changed;
}

} // namespace sdk
