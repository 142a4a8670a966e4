#pragma once

#include "engine/tasks/Signal.h"
#include "sdk/core/analytics/AnalyticsTransmitter.h"

namespace sdk
{

// The publisher's own analytics SDK on the native side. It stores, batches and uploads events by itself.
class IAnalyticsAgent
{
public:
    virtual ~IAnalyticsAgent() = default;
    virtual void Init(const KivoMap& settings) = 0;
    virtual void SetUserProperty(const std::string& key, const std::string& value) = 0; // also for ids
    virtual void SetScreen(const std::string& /*name*/) {}
    virtual void LogEvent(const std::string& name, const std::string& json, int priority) = 0;
    virtual int GetEventCountTotal() = 0;
    virtual int GetEventCountUploaded() = 0;
    virtual std::string GetAuditSnapshot() = 0; // JSON

    virtual long long GetFirstOpenTime() { return -1; }                   // Unix ms; -1: unknown
    virtual long long ApplyFirstOpenTime(long long time) { return time; } // returns the one that holds
    virtual std::string GetUniqueUid() { return ""; }
    virtual std::string GetConstUid() { return ""; }

    // Raised with each error, as JSON, see AnalyticsKivo::OnSDKCallback. Only after EnableErrorLog(true).
    engine::Signal<const std::string&> failed;
    virtual void EnableErrorLog(bool /*isEnabled*/) {}
};

// Passes events and user properties to the publisher's own analytics SDK. KivoAnalytics creates it and, unlike
// other transmitters, calls it as soon as it is initialized.
class AnalyticsKivo : public AnalyticsTransmitter
{
public:
    explicit AnalyticsKivo(std::shared_ptr<IAnalyticsAgent> agent) : _agent(std::move(agent)) {}

    engine::Task Initialize() override;
    AnalyticsCapabilities Transmit(const std::string& name, const KivoMap& parameters,
                                   AnalyticsCapabilities capabilities,
                                   const AppEventOptions& options) override;
    void TransmitProperty(const std::string& key, const std::string& value,
                          AnalyticsCapabilities capabilities) override;
    void TransmitScreen(const std::string& name, AnalyticsCapabilities capabilities) override;

    // Handles errors reported by the agent: {"logger_error": .., "data": {"code": 14, "msg": ".."}}. Some
    // are logged as "dev_audit" events.
    void OnSDKCallback(const std::string& json);

private:
    void Report(int code, const std::string& info);
    void ReportOncePerMinute(int code, const std::string& info, const std::string& category);
    void ReportAudit();
    void ReportDevAudit(int code, std::string info, const std::string& category, const KivoMap& more = {});

    std::shared_ptr<IAnalyticsAgent> _agent;
    std::map<int, int> _reports;       // number of events by error code
    std::map<int, double> _reportedAt; // by error code, in Clock::Real() seconds
    long long _lastAuditTime = 0;      // Unix ms
};

} // namespace sdk
