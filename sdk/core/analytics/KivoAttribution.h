#pragma once

#include "engine/core/Value.h"
#include "sdk/core/analytics/AnalyticsTransmitter.h"

namespace sdk
{

// Who brought this install, as the attribution service tells it.
struct AttributionConversionData
{
    std::string RawConversionData; // JSON; empty: not known

    bool IsOrganicInstall() const;
    std::string GetMediaSource() const;
    std::string GetCampaign() const;
    std::string GetInstallTime() const;

    friend bool operator==(const AttributionConversionData&, const AttributionConversionData&) = default;

private:
    std::string ValueOf(const std::string& name) const;
};

// Empty: the player has said nothing.
struct AttributionConsent
{
    bool IsUserSubjectToGdpr = false;
    std::optional<bool> DataUsage, AdsPersonalization;
};

enum class MediationNetwork { GoogleAdMob = 1, IronSource = 2, ApplovinMax = 3, Custom = 13 };

// The install-attribution service, which the phone gives.
class IAttributionSdk
{
public:
    virtual ~IAttributionSdk() = default;
    virtual void Init(const std::string& devKey, const std::string& appId, const std::string& deviceId) = 0;
    virtual void Start() = 0;                // may throw
    virtual std::string AttributionId() = 0; // empty while there is none
    virtual void SendEvent(const std::string& name, const std::map<std::string, std::string>& parameters) = 0;
    virtual void SetConsentData(const AttributionConsent& consent) = 0;
    virtual void LogAdRevenue(MediationNetwork network, const KivoMap& revenue) = 0;
    virtual void UpdateServerUninstallToken(const std::string& pushToken) = 0;

    engine::Value<AttributionConversionData> ConversionData;
};

// How this app uses it. The key and the id are settings of the app.
struct AttributionConfig
{
    std::string DevKey, AppId;
    EventTransmitStrategy Strategy; // its events
};

// The service as a transmitter. Where the phone has none it is silent.
class KivoAttribution : public AnalyticsTransmitter
{
public:
    explicit KivoAttribution(AttributionConfig config);

    engine::Task Prepare() override;
    void SetConsent(const ConsentData& consent) override; // what the player has denied stays denied
    engine::Task Initialize() override; // tries again until the service starts: after 2, 2, 3, 5, .. 600 s
    AnalyticsCapabilities Transmit(const std::string& name, const KivoMap& parameters,
                                   AnalyticsCapabilities capabilities,
                                   const AppEventOptions& options) override;
    void TransmitProperty(const std::string&, const std::string&) override {} // it wants none
    TrackRevenueResult TransmitAdRevenue(const ImpressionData& impression) override;
    void OnPushTokenReceived(const std::string& token) override;

    // An EventParamsConvertor: the "value" of an event, or else its "revenue", becomes "af_revenue".
    static KivoMap ValueToAfRevenue(const KivoMap& parameters);

private:
    bool TryStart();
    engine::Task KeepStarting();
    void Started();
    engine::Task FetchAttributionId();
    void FollowConversionData();
    bool Dispatch(std::function<void()> send); // true: it has been sent
    AnalyticsCapabilities Deliver(std::function<void()> send, const std::string& name,
                                  const KivoMap& parameters);

    const AttributionConfig _config;
    const std::shared_ptr<IAttributionSdk> _service; // null: there is none
    long long _preparedAt = 0;                       // Unix ms
    bool _hasStarted = false;
    std::vector<std::function<void()>> _pending; // until it has
};

} // namespace sdk
