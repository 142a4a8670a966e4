#pragma once

#include "sdk/core/ads/Ads.h"

// What analytics hears of advertisements. One table says which event tells what; the observers
// `InterstitialAdReportEventsObserver` to `BannerAdReportEventsObserver` are this.
namespace sdk::AdReports
{

// From now on: "iads_load", "rads_imp", "bads_clk", .. Some tell how long the ad was loading, loaded or on
// the screen, which is measured here.
void Follow(Ads& ads);

// A chance to show one, which was taken or not: `AdOpportunity`.
void LogOpportunity(AdType type, const std::string& scene, AdCause result, long long milliseconds,
                    long long sequence, bool wasReady);
long long NextInSequence();
void LogWaiting(AdType type, const std::string& scene, long long sequence); // for one that is still loading

} // namespace sdk::AdReports
