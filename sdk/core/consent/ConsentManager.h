#pragma once

#include "engine/tasks/Future.h"
#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include <map>
#include <optional>

namespace sdk
{

enum class UMPConsentStatus { NotAvailable = -100, Unknown = 0, NotRequired, Required, Obtained };

enum class ConsentType { AdStorage, AnalyticsStorage, AdUserData, AdPersonalization };

// The user's GDPR consent. Outside the EEA, or without an answer, IsEea is false and Consents is empty.
struct ConsentData
{
    bool IsEea = false;
    std::map<ConsentType, bool> Consents; // true: granted

    friend bool operator==(const ConsentData&, const ConsentData&) = default;
};

// The GDPR consent form of the platform.
class IConsentAgent
{
public:
    virtual ~IConsentAgent() = default;
    virtual engine::Future<UMPConsentStatus> RequestGdpr(int debugGeography, std::string testDeviceId) = 0;
    virtual std::string GetPurposesValue() = 0; // "1" or "0" for each purpose; empty: never asked
    virtual void ResetGdpr() = 0;
};

// For an IConsentAgent on Android: parses the response of the native side. Returns NotAvailable and logs an
// error if it isn't like {"action":"gdpr","data":{"status":3}}.
UMPConsentStatus ParseConsentStatus(const std::string& response);

// App Tracking Transparency (ATT). Always Authorized here, as only iOS has a tracking prompt.
enum class TrackingAuthorizationStatus { NotDetermined, Restricted, Denied, Authorized, Unknown };

struct AgeSignalsResult
{
    std::string UserStatus = "unsupported", ErrorCode = "unsupported_platform";
};

// Requests the user's GDPR consent and publishes the answers through ObservableConsent.
class ConsentManager : public engine::Service
{
public:
    static ConsentManager& Instance() { return engine::The<ConsentManager>(); }

    // Shows the consent form if needed. Returns Unknown within a week after the last successful request.
    engine::Future<UMPConsentStatus> RequestConsents();

    // Calls RequestConsents once there is a network, or gives up after 10 s until the next start.
    engine::Task DispatchRequestConsents();

    // nullopt until the SDK start has called RefreshConsents, which always sets a value.
    engine::Value<std::optional<ConsentData>>& ObservableConsent() { return _consent; }
    void RefreshConsents(); // rereads the answers stored by the consent form

    TrackingAuthorizationStatus RequestAtt() { return TrackingAuthorizationStatus::Authorized; }
    AgeSignalsResult RequestAgeSignals() { return {}; } // not supported on desktop

private:
    engine::Future<UMPConsentStatus> RequestIfDue();
    engine::Future<UMPConsentStatus> RequestGdpr();

    engine::Value<std::optional<ConsentData>> _consent;
    std::optional<engine::Future<UMPConsentStatus>> _consentRequest;
};

} // namespace sdk
