#pragma once

#include "sdk/core/analytics/ImpressionData.h"

// Reports the revenue of paid ad impressions.
namespace sdk::AdImpressionController
{

// Logs the impression's revenue, and an event each time the accumulated revenue reaches 0.01 and 0.2. The
// sums persist between runs. Implausibly high revenue is logged as abnormal and not counted. Ads SDKs may call
// this on any thread.
void OnAdsImpression(const ImpressionData& impression);

// Days (UTC) since the last paid impression from Facebook; nullopt if there was none.
std::optional<int> GetFbAdRevenueTotalDays();

} // namespace sdk::AdImpressionController
