#pragma once

#include "sdk/core/analytics/AnalyticsTransmitter.h"

namespace sdk
{

// Events that also go to where the advertisements come from. An app that wants it has one among its
// CustomTransmitters. What is reported before advertisements have started waits for them.
class AxonEventTrackingTransmitter : public AnalyticsTransmitter
{
public:
    explicit AxonEventTrackingTransmitter(EventTransmitStrategy strategy) : _strategy(std::move(strategy)) {}

    engine::Task Initialize() override;
    AnalyticsCapabilities Transmit(const std::string& name, const KivoMap& parameters,
                                   AnalyticsCapabilities capabilities,
                                   const AppEventOptions& options) override;
    void TransmitProperty(const std::string&, const std::string&) override {}

private:
    engine::Task SendWaiting();

    EventTransmitStrategy _strategy;
    std::vector<std::pair<std::string, KivoMap>> _waiting;
};

} // namespace sdk
