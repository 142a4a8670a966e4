#pragma once

#include "sdk/core/analytics/AnalyticsTransmitter.h"

namespace sdk
{

// The maker's own collector on the phone. It stores, bundles and sends by itself. None of these may throw.
class IAnalyticsAgent
{
public:
    virtual ~IAnalyticsAgent() = default;
    virtual void Init(const KivoMap& settings) = 0;
    virtual void SetUserProperty(const std::string& key, const std::string& value) = 0; // ids, too
    virtual void LogEvent(const std::string& name, const std::string& json, int priority) = 0;
    virtual int GetEventCountTotal() = 0;
    virtual int GetEventCountUploaded() = 0;
    virtual std::string GetAuditSnapshot() = 0; // JSON
};

// The way to it: a transmitter like any other, the first in the list. `AnalyticKivoInitBundle` is the map
// that the agent starts with.
class AnalyticsKivo : public AnalyticsTransmitter
{
public:
    explicit AnalyticsKivo(std::shared_ptr<IAnalyticsAgent> agent) : _agent(std::move(agent)) {}

    engine::Task Initialize() override;
    AnalyticsCapabilities Transmit(const std::string& name, const KivoMap& parameters,
                                   AnalyticsCapabilities capabilities,
                                   const AppEventOptions& options) override;
    void TransmitProperty(const std::string& key, const std::string& value) override;

    // What the agent says has gone wrong, {"logger_error": .., "data": {"code": 14, "msg": ".."}}. Some of it
    // becomes an event, a few times at most.
    void OnSDKCallback(const std::string& json);

private:
    void Report(int code, const std::string& info);
    void ReportAudit();
    void ReportDevAudit(int code, std::string info, const std::string& category, const KivoMap& more = {});

    std::shared_ptr<IAnalyticsAgent> _agent;
    std::map<int, int> _reports;  // so many by code
    long long _lastAuditTime = 0; // Unix ms
};

} // namespace sdk
