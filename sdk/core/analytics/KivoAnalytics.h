#pragma once

#include "engine/core/Signal.h"
#include "engine/core/Value.h"
#include "sdk/core/analytics/AnalyticsTransmitter.h"
#include <exception>

namespace sdk
{

// What remote configuration says of it: "analytics_config".
struct AnalyticsConfig
{
    std::vector<std::string> cap{"firebase", "facebook", "kivo"}; // where events go
    int abnormal_revenue_threshold = 10;                          // what pays more is a mistake
    bool af_force_data_usage = true;                              // only where the player has said nothing
    bool enable_serial_upload = false;

    AnalyticsCapabilities ToAnalyticsCapabilities() const;

    void Fields(auto& field)
    {
        field("cap", cap), field("abnormal_revenue_threshold", abnormal_revenue_threshold);
        field("af_force_data_usage", af_force_data_usage);
        field("enable_serial_upload", enable_serial_upload);
    }
};

std::string Shortened(const std::string& text); // to the 96 letters that a parameter may have

// By what the services know this install. Empty: not known.
struct UserIdentification
{
    std::string AppInstanceId, Idfa, GpsAdId, Idfv, AttributionId;

    friend bool operator==(const UserIdentification&, const UserIdentification&) = default;
};

// The one way in for all that the app reports of itself; `AnalyticsUtils` and `Analytics` are this, too. It
// never throws. Each report becomes a line of the offline log "analytics" once the transmitters have had
// it, with a letter for each destination:
//     20240531T183000 [EVENT] <FMK--Y> level_end {"level":3}
//
// LogEvent may be called from any thread, the others only from the main thread. What comes before the
// transmitters are ready waits for them.
class KivoAnalytics : public engine::Service
{
public:
    using Parameters = KivoMap;

    static KivoAnalytics& Instance() { return engine::The<KivoAnalytics>(); }
    KivoAnalytics();

    void LogEvent(std::string eventName, Parameters parameters = {}, AppEventOptions options = {});
    void LogEventEx(std::string eventName, std::string itemCategory, std::string itemName = "",
                    std::optional<double> value = {}, Parameters parameters = {});
    void LogKivoEvent(std::string eventName, Parameters parameters = {}); // to the maker's own agent only
    void SetUserProperty(std::string key, std::string value);             // told again at each start
    void SetScreen(std::string screenName);
    void LogException(const std::exception& exception);
    void TrackAdRevenue(const ImpressionData& impression); // an advertisement was paid for

    AnalyticsCapabilities Capabilities() const { return _capabilities; } // where events go

    // Later than the start it is ignored, with a warning.
    void RegisterTransmitter(std::shared_ptr<AnalyticsTransmitter> transmitter);

    // For a transmitter that has sent an event later than it got it.
    void DeferredRecordEvent(const std::string& name, const Parameters& parameters,
                             AnalyticsCapabilities sentTo);

    engine::Value<UserIdentification>& ObservableUserIdentification() { return _identification; }
    void ApplyDeviceId(const std::string& id);
    void ApplyUserId(const std::string& id);
    void ApplyAttributionId(const std::string& id);
    void ApplyGpsAdId(const std::string& id);
    void TransmitPushTokenReceived(const std::string& token);

    // The start. Initialize takes the transmitters through their phases and then empties the queue; it
    // waits until ConsentManager knows how things stand.
    void Prepare();
    engine::Task Initialize();

    // Each event, once it is sent: for those who wait for one.
    engine::Signal<const std::string&> eventSent;
    engine::Signal<const std::string&> eventRecorded; // its line, for the debug tools: `AnalyticsRecorder`

private:
    using Transmitters = std::vector<std::shared_ptr<AnalyticsTransmitter>>;

    void Dispatch(std::function<void()> send);
    void ForEachTransmitter(const std::string& what, std::function<void(AnalyticsTransmitter&)> tell);
    engine::Task RunPhase(std::string name, engine::Task (AnalyticsTransmitter::*phase)());
    void Send(const std::string& name, const Parameters& parameters, const AppEventOptions& options);
    void ApplyId(const std::string& key, const std::string& id);

    Transmitters _transmitters;
    std::vector<std::function<void()>> _waiting; // in the order in which they came
    bool _isClosed = false;                      // for further transmitters
    bool _isOpen = false;                        // for reports
    AnalyticsCapabilities _capabilities{AnalyticsCapabilities::Standard};
    engine::Value<UserIdentification> _identification;
};

} // namespace sdk
