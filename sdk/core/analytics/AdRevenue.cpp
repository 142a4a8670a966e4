/*
 * Turns ad impressions into analytics events, one by one or as sums. Events for single impressions
 * share the parameters built by ParametersOf. For sums, AccumulateAndLogExtendedAdRevenue names
 * each configured threshold with NameOf, adds the impression to that threshold's stored sum
 * through AccumulateRevenue, and reports the total when one comes back. The thresholds 0.01 and
 * 0.2 have their own functions, which log a Sum that the caller has filled.
 */
#include "sdk/core/analytics/AdRevenue.h"

#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/AppProperty.h"
#include <algorithm>
#include <cmath>

namespace sdk
{

static constexpr auto Tag = "Analytics";

// Facebook doesn't get these events: ad revenue is reported there as "app_purchase".
static void Report(const std::string& event, KivoMap parameters)
{
    KivoAnalytics::Instance().LogEvent(event, std::move(parameters),
                                       {.Excluded = {AnalyticsCapabilities::Facebook}});
}

// ---------------------------------------------------------------- single impressions

static KivoMap ParametersOf(const ImpressionData& impression)
{
    KivoMap parameters{{"ad_platform", impression.Platform},
                       {"ad_source", impression.NetworkName},
                       {"ad_format", impression.UnitFormat},
                       {"ad_unit_name", impression.UnitId},
                       {"ad_placement", impression.NetworkPlacementId},
                       {"ad_creative_id", impression.Id},
                       {"review_creative_id", impression.ReviewCreativeId},
                       {"value", impression.PublisherRevenue},
                       {"currency", impression.Currency}};
    if (impression.AdTraceId)
        parameters.Set("ad_trace_id", *impression.AdTraceId);
    return parameters;
}

void AdRevenue::LogAdImpression(const ImpressionData& impression)
{
    Report("ad_impression", ParametersOf(impression));
}

// Ignores case and takes the first part that matches, so the order of the list counts:
// "rewarded_inter" gives "rads_paid", not "iads_paid". A format without any of the parts gives "",
// and LogAdPaid then logs nothing.
static std::string PaidEventOf(const std::string& unitFormat)
{
    const std::string format = engine::ToUpperAscii(unitFormat);
    for (auto [part, event] :
         {std::pair("NATIVE", "nads_paid"), {"REWARDED", "rads_paid"}, {"INTER", "iads_paid"}})
        if (format.find(part) != format.npos)
            return event;
    return "";
}

void AdRevenue::LogAdPaid(const ImpressionData& impression)
{
    const std::string event = PaidEventOf(impression.UnitFormat);
    if (event.empty())
        return;
    KivoMap parameters = ParametersOf(impression);
    parameters.Set("item_category", impression.Placement);
    if (!impression.SaUnitId.empty())
        parameters.Set("sa_unit_id", impression.SaUnitId);
    if (!impression.ProfileId.empty())
        parameters.Set("profile_id", impression.ProfileId);
    // Doesn't go through Report, so Facebook is not excluded for these events.
    KivoAnalytics::Instance().LogEvent(event, std::move(parameters));
}

// ---------------------------------------------------------------- accumulated revenue

static void LogSum(const std::string& event, const AdRevenue::Sum& sum)
{
    Report(event, {{"value", sum.Value},
                   {"currency", sum.Currency},
                   {"ad_platform", sum.AdPlatform},
                   {"order_type", sum.OrderType},
                   {"order_id", sum.OrderId},
                   {"product_id", sum.ProductId},
                   {"sandbox", sum.IsSandbox ? "true" : "false"}});
}

void AdRevenue::LogAdRevenue001(const Sum& sum)
{
    LogSum("tch_ad_rev_roas_001", sum);
}
void AdRevenue::LogAdRevenue020(const Sum& sum)
{
    LogSum("tch_ad_rev_roas_02", sum);
}

// Returns the event name suffix of a threshold, "05" for 0.5, or "" if it is invalid or has its own event.
static std::string NameOf(double threshold)
{
    // Written as a negation so that NaN is refused, too. 5 is still valid, 0 is not.
    if (!(threshold > 0 && threshold <= 5))
        return Log::W("cumulativeThreshold is invalid, must be between 0 and 5.", Tag), "";
    // These would yield "001" and "02", the suffixes that LogAdRevenue001 and LogAdRevenue020
    // already use.
    if (threshold == 0.01 || threshold == 0.2)
        return Log::W("cumulativeThreshold is reserved, please use a different value.", Tag), "";
    // Keeps three decimals and drops the point: 0.1234 becomes 0.123 and then "0123".
    std::string name = engine::ToText(std::round(threshold * 1000) / 1000);
    std::erase(name, '.');
    // A threshold below 0.0005 rounds to 0 and gets no name, so the caller skips it.
    return name == "0" ? "" : name;
}

std::optional<double> AdRevenue::AccumulateRevenue(const PropertyKey& sum, const ImpressionData& impression,
                                                   double threshold)
{
    constexpr double MaxPlausibleSum = 100; // a higher sum is treated as an error and reset
    // Without an underscore, rfind returns npos, npos + 1 is 0, and the whole name is kept.
    const std::string name = sum.Name.substr(sum.Name.rfind('_') + 1); // "001" for "total_ad_revenue_001"
    const double revenue = impression.PublisherRevenue;
    double total = AppProperty::Get(sum, 0.0) + revenue;
    if (total >= MaxPlausibleSum)
    {
        KivoAnalytics::Instance().LogException(std::runtime_error(engine::Format(
            "PublisherRevenue {0} exceeds 100: PublisherRevenue:{1} totalRevenue:{2} NetworkName:{3} "
            "UnitFormat:{4} Currency:{5}",
            name, revenue, total, impression.NetworkName, impression.UnitFormat, impression.Currency)));
        // If this impression alone is implausible, it is dropped; otherwise counting restarts with
        // it. With 99.5 stored, a revenue of 0.7 makes 100.2 and restarts at 0.7, while a revenue
        // of 120 restarts at 0. The new total can still reach the threshold below.
        total = revenue >= MaxPlausibleSum ? 0 : revenue;
    }
    Log::D(engine::Format("[REVENUE] TotalRevenue{0}: {1}", name, total), Tag);
    const bool isReached = total >= threshold;
    // The excess isn't carried over, because the caller gets the whole total: with 0.48 stored, a
    // revenue of 0.05 and the threshold 0.5, it returns 0.53 and stores 0.
    AppProperty::Set(sum, isReached ? 0 : total);
    return isReached ? std::optional(total) : std::nullopt;
}

std::set<std::string> AdRevenue::AccumulateAndLogExtendedAdRevenue(const ImpressionData& impression)
{
    std::set<std::string> reached;
    for (double threshold : KivoSdk::Deployment().CumulativeRevenueThresholds)
    {
        const std::string name = NameOf(threshold);
        if (name.empty())
            continue;
        // Each threshold has a sum of its own, so the full revenue counts towards each of them,
        // and resetting one leaves the others alone.
        const PropertyKey sum = PropertyKey::General("total_revenue_" + name, "revenue");
        if (auto total = AccumulateRevenue(sum, impression, threshold))
        {
            Report(
                "tch_ad_rev_roas_" + name,
                {{"value", *total}, {"ad_platform", impression.Platform}, {"currency", impression.Currency}});
            reached.insert(name);
        }
    }
    return reached;
}

} // namespace sdk
