#pragma once

#include "sdk/core/analytics/ImpressionData.h"
#include "sdk/core/storage/PropertyKey.h"
#include <set>

// What is reported of money: that of advertisements, and that of the game.
namespace sdk
{

namespace AdRevenue
{

void LogAdImpression(const ImpressionData& impression); // "ad_impression"
void LogAdPaid(const ImpressionData& impression);       // "rads_paid", by its format

// Several advertisements together have paid so much.
struct Sum
{
    double Value = 0;
    std::string Currency, AdPlatform, OrderType, OrderId, ProductId;
    bool IsSandbox = false;
};
void LogAdRevenue001(const Sum& sum); // 0.01
void LogAdRevenue020(const Sum& sum); // 0.2

// Adds to the sum that is kept under this key. Gives it once it has reached the threshold, and begins anew.
std::optional<double> AddUp(const PropertyKey& sum, double revenue, double threshold);

// Adds it to what has come together for each of the app's thresholds, and reports those that are reached:
// "05" is 0.5. The sums are kept.
std::set<std::string> AccumulateAndLogExtendedAdRevenue(const ImpressionData& impression);

} // namespace AdRevenue

// Coins and the like.
struct VirtualCurrencyChange
{
    std::string CurrencyName;
    double Value = 0, Balance = 0;
    std::string ItemCategory, ItemName, Scene;
    std::string LevelName = {}; // empty: what the app says
};
void LogSpendCredits(const VirtualCurrencyChange& change);
void LogEarnVirtualCurrency(const VirtualCurrencyChange& change);

} // namespace sdk
