#pragma once

#include "sdk/core/analytics/ImpressionData.h"
#include "sdk/core/storage/PropertyKey.h"
#include <set>

// Analytics events for ad revenue.
namespace sdk::AdRevenue
{

void LogAdImpression(const ImpressionData& impression); // "ad_impression"
void LogAdPaid(const ImpressionData& impression);       // "rads_paid", "iads_paid" or "nads_paid"

// Revenue accumulated over several impressions.
struct Sum
{
    double Value = 0;
    std::string Currency, AdPlatform, OrderType, OrderId, ProductId;
    bool IsSandbox = false;
};
void LogAdRevenue001(const Sum& sum); // for the threshold 0.01
void LogAdRevenue020(const Sum& sum); // for the threshold 0.2

// Adds the revenue to the stored sum. Returns and resets it when it reaches the threshold, otherwise nullopt.
std::optional<double> AccumulateRevenue(const PropertyKey& sum, const ImpressionData& impression,
                                        double threshold);

// Adds the revenue to a stored sum for each of Deployment::CumulativeRevenueThresholds and logs an event for
// each threshold reached. Returns their names: "05" for 0.5.
std::set<std::string> AccumulateAndLogExtendedAdRevenue(const ImpressionData& impression);

} // namespace sdk::AdRevenue
