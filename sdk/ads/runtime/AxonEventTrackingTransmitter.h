#pragma once

#include "sdk/core/analytics/AnalyticsTransmitter.h"

namespace sdk
{

// Sends analytics events to the ads SDK (Axon event tracking). An app enables it by returning it from
// IAnalyticsDelegate::CustomTransmitters. Events are queued until the ads SDK is initialized.
class AxonEventTrackingTransmitter : public AnalyticsTransmitter
{
public:
    explicit AxonEventTrackingTransmitter(EventTransmitStrategy strategy) : _strategy(std::move(strategy)) {}

    engine::Task Initialize() override;
    AnalyticsCapabilities Transmit(const std::string& name, const KivoMap& parameters,
                                   AnalyticsCapabilities capabilities,
                                   const AppEventOptions& options) override;
    void TransmitProperty(const std::string&, const std::string&, AnalyticsCapabilities) override {}

private:
    engine::Task FlushQueue();

    EventTransmitStrategy _strategy;
    std::vector<std::pair<std::string, KivoMap>> _queue;
};

} // namespace sdk
