#pragma once

#include "sdk/core/ads/Ads.h"

// Analytics events for ads.
namespace sdk::AdReports
{

// Logs the events of this ad from now on: "iads_load", "rads_imp", "bads_clk", .. Their "duration" is how
// long the ad was loading, loaded or on screen.
void Observe(Ads& ads);

// Logs the result of an ad opportunity: one request to show an ad, successful or not. `sequence` is its
// number, from NextOpportunityNumber.
void LogOpportunity(AdType type, const std::string& scene, AdCause result, long long milliseconds,
                    long long sequence, bool wasReady);
long long NextOpportunityNumber();

// Logs that the ad is still loading. `requestedAt` is the time of the request in Unix ms.
void LogWaiting(AdType type, const std::string& scene, long long sequence, long long requestedAt);

long long MillisecondsSince(double moment); // in real time; `moment` is in Clock::Real() seconds

} // namespace sdk::AdReports
