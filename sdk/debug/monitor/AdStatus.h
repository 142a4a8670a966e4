#pragma once

#include "sdk/core/ads/Ads.h"

namespace sdk
{

enum class AdStatusType { NotReady, Loading, Loaded, LoadFailed, DisplayFailed, Closed, Paid, Clicked };

// An ad event and its details.
struct AdStatusInfo
{
    AdType adsType = AdType::Banner; // or Interstitial, or Rewarded
    AdStatusType status = AdStatusType::NotReady;
    std::string adUnitId;
    int errorCode = 0;
    double revenue = 0;
};

// Keeps the latest event of each ad format, and formats them as rich text for the ads monitor.
class AdStatus : public engine::Service
{
public:
    static AdStatus& Instance() { return engine::The<AdStatus>(); }
    AdStatus(); // subscribes to the events of all ads

    void Report(AdStatusInfo info); // for events from other sources
    engine::Value<std::string> MonitorInfo{"ads is on loading..."};

private:
    engine::Task Observe(AdType type);
    std::string CreateMonitorInfo() const;

    std::optional<AdStatusInfo> _latest[3]; // by AdType
};

} // namespace sdk
