#pragma once

#include "sdk/core/analytics/ImpressionData.h"

// What becomes of an advertisement that was paid for.
namespace sdk::AdImpressionController
{

// Reports it, and also the moments at which 0.01 and 0.2 have come together: the sums are kept. What pays
// too much to be true is reported as such, and counts for nothing.
void OnAdsImpression(const ImpressionData& impression);

// Whole days since the social network has paid; none: never.
std::optional<int> GetFbAdRevenueTotalDays();

} // namespace sdk::AdImpressionController
