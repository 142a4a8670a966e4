#pragma once

// Tells who shows advertisements what the player has said to the privacy policy.
namespace sdk::PrivacyManager
{

void AfterAcceptPrivacy();

} // namespace sdk::PrivacyManager
