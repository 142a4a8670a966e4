#pragma once

#include "engine/tasks/Signal.h"
#include "engine/tasks/Value.h"
#include "sdk/core/analytics/AnalyticsTransmitter.h"
#include <exception>

namespace sdk
{

// Analytics settings from remote config "analytics_config".
struct AnalyticsConfig
{
    std::vector<std::string> cap{"firebase", "facebook", "kivo"}; // default destinations
    int abnormal_revenue_threshold = 10;                          // impression revenue treated as an error
    bool af_force_data_usage = true;                              // assume consent if the user gave no answer
    bool enable_serial_upload = false;
    bool enabled_strategy = true; // false disables the rules

    // For events that are logged without options. The app adds them, see IAnalyticsDelegate.
    EventRules<AppEventOptions> rules;

    AnalyticsCapabilities ToAnalyticsCapabilities() const;

    void Fields(auto& field)
    {
        field("cap", cap), field("abnormal_revenue_threshold", abnormal_revenue_threshold);
        field("af_force_data_usage", af_force_data_usage);
        field("enable_serial_upload", enable_serial_upload), field("enabled_strategy", enabled_strategy);
    }
};

// For texts in event parameters.
std::string TruncatedParameter(const std::string& text); // to 96 UTF-16 units, the limit
std::string ValueOrUnknown(const std::string& text);     // "unknown" if it is empty

// Ids of this install at external services. Empty: unknown.
struct UserIdentification
{
    std::string AppInstanceId, Idfa, GpsAdId, Idfv, AttributionId;

    friend bool operator==(const UserIdentification&, const UserIdentification&) = default;
};

std::string ToText(const UserIdentification& ids); // for logs: masked

// Logs analytics events and user properties: passes them to the publisher's own analytics (IAnalyticsAgent),
// then to all transmitters, and then writes them to logs/analytics.log, with a letter for each destination,
// even if nothing serves it:
//     20240531T183000 [EVENT] <FMK--Y> level_end {"level":3}
//
// LogEvent and LogKivoEvent may be called from any thread, the others only from the main thread. They never
// throw. Everything is queued until Initialize, and for the transmitters and the log until all transmitters
// are ready.
class KivoAnalytics : public engine::Service
{
public:
    using Parameters = KivoMap;

    static KivoAnalytics& Instance() { return engine::The<KivoAnalytics>(); }
    KivoAnalytics();

    void LogEvent(std::string eventName, Parameters parameters = {}, AppEventOptions options = {});
    void LogEventEx(std::string eventName, std::string itemCategory, std::string itemName = "",
                    std::optional<double> value = {}, Parameters parameters = {});
    void LogKivoEvent(std::string eventName, Parameters parameters = {}); // only to IAnalyticsAgent
    void LogException(const std::exception& exception);                   // to crash reporters and the log
    void TrackAdRevenue(const ImpressionData& impression);                // logs a paid impression

    // Properties are stored, and sent again at each start to the same destinations. Without
    // `overrideCapabilities`, both functions send to the default destinations. Facebook gets neither.
    void SetUserProperty(std::string key, std::string value,
                         std::optional<AnalyticsCapabilities> overrideCapabilities = {});
    void SetScreen(std::string screenName, std::optional<AnalyticsCapabilities> overrideCapabilities = {});

    // The latest remote config, as changed by the app, and the default destinations from it.
    const AnalyticsConfig& Config() const { return _config; }
    AnalyticsCapabilities Capabilities() const { return _config.ToAnalyticsCapabilities(); }

    // Only before Initialize; later calls are ignored with a warning.
    void RegisterTransmitter(std::shared_ptr<AnalyticsTransmitter> transmitter);
    void UnregisterTransmitter(const std::shared_ptr<AnalyticsTransmitter>& transmitter); // at any time

    // Writes an event to the offline log. For transmitters that queue events and send them later.
    void DeferredRecordEvent(const std::string& name, const Parameters& parameters,
                             AnalyticsCapabilities sentTo);

    engine::Value<UserIdentification>& ObservableUserIdentification() { return _identification; }
    void ApplyDeviceId(const std::string& id);
    void ApplyUserId(const std::string& id);
    void ApplyAttributionId(const std::string& id);
    void ApplyAppInstanceId(const std::string& id); // called by the transmitter to the cloud analytics
    void ApplyGpsAdId(const std::string& id);
    void TransmitPushTokenReceived(const std::string& token);
    void TransmitPushMessageReceived(const KivoMap& message);

    // Initialize starts the publisher's own analytics. Then it prepares the transmitters, waits for the consent
    // state from ConsentManager and initializes them.
    void Prepare();
    engine::Task Initialize();

    // Raised with the name of each event after it was sent.
    engine::Signal<const std::string&> eventSent;
    engine::Signal<const std::string&> eventRecorded; // with the log line of each event, for the debug tools

    // Raised with the text of each exception passed to LogException, for crash reporters. Secrets are masked.
    engine::Signal<const std::string&> exceptionLogged;

private:
    using Transmitters = std::vector<std::shared_ptr<AnalyticsTransmitter>>;

    // Runs actions in the order in which they were added, but none before Open is called.
    class Gate
    {
    public:
        void Run(std::function<void()> action);
        void Open();

    private:
        std::vector<std::function<void()>> _queue;
        bool _isOpen = false;
    };

    void Dispatch(std::function<void()> send); // on the main thread, after Initialize
    void Transmit(const std::string& what, std::function<void(AnalyticsTransmitter&)> action);
    void ForEachTransmitter(const std::string& what, std::function<void(AnalyticsTransmitter&)> action);
    void RefreshConfig();
    void SetConsent(const ConsentData& consent);
    engine::Task RunPhase(std::string name, engine::Task (AnalyticsTransmitter::*phase)());
    void Record(const std::string& name, const Parameters& parameters, AnalyticsCapabilities sentTo);
    void Send(const std::string& name, const Parameters& parameters, const AppEventOptions& options);
    void TransmitProperty(std::string key, std::string value, std::string loggedValue,
                          std::optional<AnalyticsCapabilities> overrideCapabilities = {});
    void ApplyId(const std::string& key, const std::string& id);
    void UpdateIdentification(std::string UserIdentification::* id, const std::string& value);

    std::shared_ptr<AnalyticsTransmitter> _agent; // for IAnalyticsAgent; nullptr: there is none
    Transmitters _transmitters;
    Gate _agentGate, _transmitterGate; // the second one also for the log
    bool _hasStarted = false;          // true: RegisterTransmitter is ignored
    AnalyticsConfig _config;
    bool _isConfigFromApp = false; // BuildAnalyticsConfig has succeeded
    engine::Value<UserIdentification> _identification;
};

} // namespace sdk
