#pragma once

namespace sdk
{

// Those who show advertisements.
class IPrivacy
{
public:
    virtual ~IPrivacy() = default;
    virtual void SetHasUserConsent(bool hasConsent) = 0;
};

// Tells them what the player has said to the privacy policy.
namespace PrivacyManager
{
void AfterAcceptPrivacy();
void AfterRefusePrivacy();
} // namespace PrivacyManager

} // namespace sdk
