/*
 * Reads lists of bidders from JSON or takes them from the caller, and passes both through the same
 * cleanup before they are used.
 */
#include "sdk/core/start/AdsProfile.h"

#include "engine/values/Texts.h"

namespace sdk
{

// Trims the ids and drops bidders without one. Invalid timeouts become the default.
static std::vector<ClientBidderProfile> Cleaned(std::vector<ClientBidderProfile> profiles)
{
    for (ClientBidderProfile& profile : profiles)
    {
        // Trimming comes first, so that an id of only spaces is empty below and its bidder is
        // dropped.
        profile.Id = engine::Trim(profile.Id);
        // A timeout of 0 or -5 becomes 10'000, read from a fresh profile to keep the default in
        // one place.
        if (profile.DefaultTimeoutMs <= 0)
            profile.DefaultTimeoutMs = ClientBidderProfile().DefaultTimeoutMs;
    }
    std::erase_if(profiles, [](const ClientBidderProfile& profile) { return profile.Id.empty(); });
    return profiles;
}

std::vector<ClientBidderProfile> ClientBidderProfile::FromJsonList(const std::string& json)
{
    std::vector<ClientBidderProfile> profiles;
    engine::FromJson(json, profiles);
    return Cleaned(std::move(profiles));
}

AdsProfile AdsProfile::SetClientBidderProfiles(std::vector<ClientBidderProfile> profiles) const
{
    AdsProfile changed = *this;
    changed.ClientBidderProfiles = Cleaned(std::move(profiles));
    return changed;
}

} // namespace sdk
