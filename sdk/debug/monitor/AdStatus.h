#pragma once

#include "sdk/core/ads/Ads.h"

namespace sdk
{

enum class AdStatusType { NotReady, Loading, Loaded, LoadFailed, DisplayFailed, Closed, Paid, Clicked };

// Something that has happened to an advertisement.
struct AdStatusInfo
{
    AdType adsType = AdType::Banner; // or Interstitial, or Rewarded
    AdStatusType status = AdStatusType::NotReady;
    std::string adUnitId;
    int errorCode = 0;
    double revenue = 0;
};

// The latest of each kind, as a text with colours. It is `AdStatusPresenter`, `AdStatusModel` and
// `DebuggerAdsController`; the 17 callbacks from `OnBadsLoad` to `OnRadsClose` are Report.
class AdStatus : public engine::Service
{
public:
    static AdStatus& Instance() { return engine::The<AdStatus>(); }
    AdStatus(); // from now on it follows the advertisements

    void Report(AdStatusInfo info); // for others who know more
    engine::Value<std::string> MonitorInfo{"ads is on loading..."};

private:
    engine::Task Follow(AdType type);
    std::string CreateMonitorInfo() const;

    std::optional<AdStatusInfo> _latest[3]; // by type
};

} // namespace sdk
