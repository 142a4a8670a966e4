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

// What the platform knows about the user's age. If it fails, the status is "unsupported" and ErrorCode is set.
struct AgeSignalsResult
{
    // or "verified", "supervised", "supervisedApprovalPending", "supervisedApprovalDenied", "declared", "unknown"
    std::string UserStatus = "unsupported";
    std::optional<int> AgeLower, AgeUpper; // in years
    std::string InstallId, MostRecentApprovalDate;
    std::string ErrorCode, ErrorMessage;
};

class IAgeSignalsAgent
{
public:
    virtual ~IAgeSignalsAgent() = default;
    virtual engine::Future<AgeSignalsResult> RequestAgeSignals() = 0;
};

// Requests the user's GDPR consent and age signals, and publishes the answers.
class ConsentManager : public engine::Service
{
public:
    static ConsentManager& Instance() { return engine::The<ConsentManager>(); }

    // Shows the consent form if needed. Returns Unknown within a week after the last successful request.
    engine::Future<UMPConsentStatus> RequestConsents();

    // Shows the consent form at any time, for a button with which users change their consent. The arguments are
    // for tests of the form outside the EEA.
    engine::Future<UMPConsentStatus> RequestGdpr(int debugGeography = 1, std::string testDeviceId = "");

    // Requests the consent once there is a network, or gives up after 10 s until the next start. Then requests
    // the age signals, unless EnabledCustomConsents is set.
    engine::Task DispatchRequestConsents();

    // nullopt until the SDK start has called RefreshConsents, which always sets a value.
    engine::Value<std::optional<ConsentData>>& ObservableConsent() { return _consent; }
    void RefreshConsents(); // rereads the answers stored by the consent form

    TrackingAuthorizationStatus RequestAtt() { return TrackingAuthorizationStatus::Authorized; }

    // Never throws. Without an IAgeSignalsAgent, the error is "unsupported_platform".
    engine::Future<AgeSignalsResult> RequestAgeSignals();
    engine::Value<std::optional<AgeSignalsResult>>& ObservableAgeSignals() { return _ageSignals; }

private:
    engine::Future<UMPConsentStatus> RequestIfDue();

    engine::Value<std::optional<ConsentData>> _consent;
    engine::Value<std::optional<AgeSignalsResult>> _ageSignals;
    std::optional<engine::Future<UMPConsentStatus>> _consentRequest;
};

} // namespace sdk
