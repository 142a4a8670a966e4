#pragma once

namespace sdk
{

enum class UMPConsentStatus { Unknown, NotRequired, Required, Obtained };

// Whether the player allows that he is followed by who pays for advertisements.
namespace ConsentManager
{

// Nobody follows him here, so nobody has to ask him.
inline UMPConsentStatus RequestConsents()
{
    return UMPConsentStatus::NotRequired;
}

} // namespace ConsentManager

} // namespace sdk
