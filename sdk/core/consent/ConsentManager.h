#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "engine/core/Value.h"
#include <map>
#include <optional>

namespace sdk
{

enum class UMPConsentStatus { NotAvailable = -100, Unknown = 0, NotRequired, Required, Obtained };

enum class ConsentType { AdStorage, AnalyticsStorage, AdUserData, AdPersonalization };

// What the player allows. Where the rules of the European Economic Area don't hold there are no answers.
struct ConsentData
{
    bool IsEea = false;
    std::map<ConsentType, bool> Consents; // true: granted

    friend bool operator==(const ConsentData&, const ConsentData&) = default;
};

// The form that asks the player. `KivoConsentFlow` is this.
class IConsentAgent
{
public:
    virtual ~IConsentAgent() = default;
    virtual engine::Later<UMPConsentStatus> RequestGdpr(int debugGeography, std::string testDeviceId) = 0;
    virtual std::string GetPurposesValue() = 0; // "1" for each purpose that is allowed; empty: never asked
    virtual void ResetGdpr() = 0;
};

// Whether the player may be followed through other apps: on this kind of phone nobody has to ask.
enum class TrackingAuthorizationStatus { NotDetermined, Restricted, Denied, Authorized, Unknown };

struct AgeSignalsResult
{
    std::string UserStatus = "unsupported", ErrorCode = "unsupported_platform";
};

// Keeps what the player has said. It reports to nobody: whoever needs to know follows ObservableConsent.
class ConsentManager : public engine::Service
{
public:
    static ConsentManager& Instance() { return engine::The<ConsentManager>(); }

    // Asks, but not twice in a week: then the answer is Unknown. A request that failed doesn't count.
    engine::Later<UMPConsentStatus> RequestConsents();

    // The same once there is a network, without which nobody could answer. It is not waited for long: the
    // next start asks again. `ConsentsManager` is this.
    engine::Task DispatchRequestConsents();

    // None: not known yet. It is known once the SDK has started, with or without an answer.
    engine::Value<std::optional<ConsentData>>& ObservableConsent() { return _consent; }
    void RefreshConsents(); // reads again what the form has stored

    TrackingAuthorizationStatus RequestAtt() { return TrackingAuthorizationStatus::Authorized; }
    AgeSignalsResult RequestAgeSignals() { return {}; } // no desktop has any

private:
    engine::Later<UMPConsentStatus> Ask();
    engine::Later<UMPConsentStatus> RequestGdpr();

    engine::Value<std::optional<ConsentData>> _consent;
    std::optional<engine::Later<UMPConsentStatus>> _asking;
};

} // namespace sdk
