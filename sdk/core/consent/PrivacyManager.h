#pragma once

namespace sdk
{

// Interface of the platform's ads SDK that receives the user's privacy consent.
class IPrivacy
{
public:
    virtual ~IPrivacy() = default;
    virtual void SetHasUserConsent(bool hasConsent) = 0;
};

// Passes the user's answer to the privacy policy on to IPrivacy, if the platform has one.
namespace PrivacyManager
{
void AfterAcceptPrivacy();
void AfterRefusePrivacy();
} // namespace PrivacyManager

} // namespace sdk
