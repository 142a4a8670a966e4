#pragma once

namespace sdk
{

enum class UMPConsentStatus { Unknown, NotRequired, Required, Obtained };

// Whether the player allows advertisers to follow them.
namespace ConsentManager
{

// There are no advertisers here, so there is nothing to ask.
inline UMPConsentStatus RequestConsents()
{
    return UMPConsentStatus::NotRequired;
}

} // namespace ConsentManager

} // namespace sdk
