#pragma once

// Tells the advertisement networks that the player has accepted the privacy policy.
namespace sdk::PrivacyManager
{

void AfterAcceptPrivacy();

} // namespace sdk::PrivacyManager
