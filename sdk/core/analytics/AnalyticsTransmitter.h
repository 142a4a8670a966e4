#pragma once

#include "engine/core/Service.h"
#include "engine/core/Task.h"
#include "sdk/core/analytics/AnalyticsCapabilities.h"

namespace sdk
{

struct ConsentData;
struct ImpressionData;

// Where a report of revenue has gone, and what it told.
struct TrackRevenueResult
{
    AnalyticsCapabilities Capabilities;
    KivoMap Parameters;
};

// A way out of KivoAnalytics. It is called in this order: Prepare, SetConsent, Initialize, and only then with
// what was logged, the oldest first, also that from before. So none has to ask for consent.
class AnalyticsTransmitter : public engine::Service
{
public:
    virtual engine::Task Prepare() { return {}; }
    virtual void SetConsent(const ConsentData&) {} // again with each new answer of the player
    virtual engine::Task Initialize() { return {}; }

    // Gives where it has sent the event to, for the log.
    virtual AnalyticsCapabilities Transmit(const std::string& name, const KivoMap& parameters,
                                           AnalyticsCapabilities capabilities,
                                           const AppEventOptions& options) = 0;

    // Ids are properties, too: "user_id", "device_id", "appsflyer_id".
    virtual void TransmitProperty(const std::string& key, const std::string& value) = 0;

    virtual TrackRevenueResult TransmitAdRevenue(const ImpressionData&) { return {}; }
    virtual void OnPushTokenReceived(const std::string& /*token*/) {}
};

} // namespace sdk
