/*
 * Forwards the analytics events that a strategy rule selects to the ads SDK, as "TrackEvent"
 * requests through AdsManager. Transmit converts name and parameters, then sends the event at once
 * or puts it in _queue. FlushQueue, started by Initialize, waits for the ads SDK and then sends
 * what has gathered there.
 */
#include "sdk/ads/runtime/AxonEventTrackingTransmitter.h"

#include "engine/values/Texts.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/log/Log.h"

namespace sdk
{

static constexpr auto Tag = "AxonEventTracking";
static constexpr AnalyticsCapabilities Kivo{AnalyticsCapabilities::Kivo};

// Returns false for a blank name, which the ads SDK would refuse.
static bool Track(const std::string& name, const KivoMap& parameters)
{
    if (engine::Trim(name).empty())
    {
        Log::W("TryTrackEvent ignored: eventName is empty.", Tag);
        return false;
    }
    // The result isn't awaited, so true means that the request was made, not that it succeeded.
    AdsManager::Instance().Invoke("TrackEvent",
                                  KivoMap{{"name", name}, {"params", parameters.WithoutNulls()}});
    Log::D("Tracking event: " + name, Tag);
    return true;
}

engine::Task AxonEventTrackingTransmitter::Initialize()
{
    FlushQueue();
    return {}; // the other transmitters don't have to wait for the ads SDK
}

engine::Task AxonEventTrackingTransmitter::FlushQueue()
{
    AdsManager& ads = AdsManager::Instance();
    while (!ads.IsInitialized())
        co_await ads.ObservableInitialized();
    // Transmit reported no capability for these events, so those sent now are recorded here
    // instead. The exchange empties _queue, after which Transmit sends directly.
    for (const auto& [name, parameters] : std::exchange(_queue, {}))
        if (Track(name, parameters))
            KivoAnalytics::Instance().DeferredRecordEvent(name, parameters, Kivo);
}

AnalyticsCapabilities AxonEventTrackingTransmitter::Transmit(const std::string& name,
                                                             const KivoMap& parameters,
                                                             AnalyticsCapabilities capabilities,
                                                             const AppEventOptions&)
{
    const EventRule* rule = _strategy.GetRule(name);
    if (!rule || !capabilities.HasCapability(Kivo.Value))
        return {};
    std::string newName = rule->NameConvertor ? rule->NameConvertor(name) : name;
    // An empty converted name doesn't drop the event: it keeps its original name.
    if (newName.empty())
        newName = name;
    const KivoMap converted = rule->ParamsConvertor ? rule->ParamsConvertor(parameters) : parameters;
    // While older events wait, new ones queue behind them even if the ads SDK is ready, which
    // keeps their order.
    if (_queue.empty() && AdsManager::Instance().IsInitialized())
        return Track(newName, converted) ? Kivo : AnalyticsCapabilities();
    _queue.emplace_back(newName, converted);
    return {};
}

} // namespace sdk
