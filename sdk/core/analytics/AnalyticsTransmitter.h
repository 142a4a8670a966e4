#pragma once

#include "engine/tasks/Task.h"
#include "engine/tree/Service.h"
#include "sdk/core/analytics/AnalyticsCapabilities.h"

namespace sdk
{

struct ConsentData;
struct ImpressionData;

// The destinations and parameters of a revenue report that was sent.
struct TrackRevenueResult
{
    AnalyticsCapabilities Capabilities;
    KivoMap Parameters;
};

// Sends the events of KivoAnalytics to an analytics service. Call order: Prepare, SetConsent, Initialize,
// then the Transmit functions, queued events first. So transmitters need not check for consent. Nothing
// is sent to any transmitter until Prepare and Initialize of all have completed, and events that are still
// queued when the program ends are lost. So don't wait for a network there.
class AnalyticsTransmitter : public engine::Service
{
public:
    virtual engine::Task Prepare() { return {}; }
    virtual void SetConsent(const ConsentData&) {} // also called when it changes
    virtual engine::Task Initialize() { return {}; }

    // Returns the destinations that the event was sent to, for the log.
    virtual AnalyticsCapabilities Transmit(const std::string& name, const KivoMap& parameters,
                                           AnalyticsCapabilities capabilities,
                                           const AppEventOptions& options) = 0;

    // Called for user properties and for ids: "user_id", "device_id", "appsflyer_id". Never for Facebook.
    virtual void TransmitProperty(const std::string& key, const std::string& value,
                                  AnalyticsCapabilities capabilities) = 0;

    virtual void TransmitScreen(const std::string& /*name*/, AnalyticsCapabilities) {} // not for Facebook

    virtual TrackRevenueResult TransmitAdRevenue(const ImpressionData&) { return {}; }
    virtual void OnPushTokenReceived(const std::string& /*token*/) {}
    virtual void OnPushMessageReceived(const KivoMap& /*message*/) {}
};

} // namespace sdk
