#pragma once

#include "engine/tree/Service.h"
#include <map>
#include <set>
#include <string>

namespace sdk
{

struct ConnectivityTrack;

// Observes crashes, the network, the notification permission and A/B experiments and reports them to
// KivoAnalytics, so that those classes don't depend on analytics.
class AnalyticsObserver : public engine::Service
{
public:
    static AnalyticsObserver& Instance() { return engine::The<AnalyticsObserver>(); }

    void ObserveCrashes(); // called first, to catch errors during the SDK start
    void ObserveAll();     // starts observing everything else

private:
    void ReportNetwork(const ConnectivityTrack& track);
    void ReportBucketGroup();
    void ReportExperiments();
    void Activate(const std::string& eventName);

    std::set<std::string> _activated;                     // experiments whose activation event was logged
    std::map<std::string, std::string> _activationEvents; // pending activation events by experiment
};

} // namespace sdk
