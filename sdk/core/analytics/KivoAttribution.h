#pragma once

#include "engine/tasks/Value.h"
#include "sdk/core/analytics/AnalyticsTransmitter.h"

namespace sdk
{

// Install attribution: the ad campaign that led to this install, or organic.
struct AttributionConversionData
{
    std::string RawConversionData; // JSON; empty: unknown

    bool IsOrganicInstall() const;
    std::string GetMediaSource() const;
    std::string GetCampaign() const;
    std::string GetInstallTime() const;

    friend bool operator==(const AttributionConversionData&, const AttributionConversionData&) = default;

private:
    std::string ValueOf(const std::string& name) const;
};

// The user's consent, for the attribution service. nullopt: no answer.
struct AttributionConsent
{
    bool IsUserSubjectToGdpr = false;
    std::optional<bool> DataUsage, AdsPersonalization;
};

enum class MediationNetwork { GoogleAdMob = 1, IronSource = 2, ApplovinMax = 3, Custom = 13 };

// SDK of the install attribution service, supplied by the platform.
class IAttributionSdk
{
public:
    virtual ~IAttributionSdk() = default;
    virtual void SetDebugMode(bool /*isOn*/) {} // whether it logs what it does; called before Init
    virtual void Init(const std::string& devKey, const std::string& appId, const std::string& deviceId) = 0;
    virtual void Start() = 0;                // may throw
    virtual std::string AttributionId() = 0; // empty until it is assigned
    virtual void SendEvent(const std::string& name, const std::map<std::string, std::string>& parameters) = 0;
    virtual void SetConsentData(const AttributionConsent& consent) = 0;
    virtual void LogAdRevenue(MediationNetwork network, const KivoMap& revenue) = 0;
    virtual void UpdateServerUninstallToken(const std::string& pushToken) = 0;

    // Ids of this install.
    virtual void SetAdditionalData(const std::map<std::string, std::string>& /*data*/) {}

    engine::Value<AttributionConversionData> ConversionData;
    engine::Signal<const std::string&> ConversionDataFailed; // with an error message
    engine::Value<KivoMap> AppOpenAttribution;               // the link that opened the app; empty: none
};

// The app's account at the attribution service, and the events to send there.
struct AttributionConfig
{
    std::string DevKey, AppId;
    EventTransmitStrategy Strategy;
    bool DebugMode = false; // switches the service's own log on
};

// Transmitter for the attribution service, which takes no user properties. Sends the events of its config
// that are meant for destination Kivo. Does nothing if the platform has no such service.
class KivoAttribution : public AnalyticsTransmitter
{
public:
    explicit KivoAttribution(AttributionConfig config);

    engine::Task Prepare() override;
    void SetConsent(const ConsentData& consent) override; // never overrides a denial
    engine::Task Initialize() override; // retries in the background after 2, 2, 3, 5, .. 600 s
    AnalyticsCapabilities Transmit(const std::string& name, const KivoMap& parameters,
                                   AnalyticsCapabilities capabilities,
                                   const AppEventOptions& options) override;
    void TransmitProperty(const std::string&, const std::string&, AnalyticsCapabilities) override {}
    TrackRevenueResult TransmitAdRevenue(const ImpressionData& impression) override;
    void OnPushTokenReceived(const std::string& token) override;

    // An EventParamsConvertor that renames the parameter "value", or else "revenue", to "af_revenue".
    static KivoMap ValueToAfRevenue(const KivoMap& parameters);

private:
    bool TryStart();
    engine::Task RetryStart();
    void OnStarted();
    engine::Task FetchAttributionId();
    void ObserveConversionData();
    bool Dispatch(std::function<void()> send); // false if it was queued or failed
    AnalyticsCapabilities Deliver(std::function<void()> send, const std::string& name,
                                  const KivoMap& parameters);

    const AttributionConfig _config;
    const std::shared_ptr<IAttributionSdk> _service; // nullptr: not available
    long long _preparedAt = 0;                       // Unix ms
    bool _hasStarted = false;
    std::vector<std::function<void()>> _queue; // queued until the service has started
};

} // namespace sdk
