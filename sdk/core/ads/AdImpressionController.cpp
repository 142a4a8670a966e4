/*
 * Takes each paid ad impression through a chain of steps: checks, the revenue event, the day of
 * the last Facebook ad, then two running sums with their own thresholds. A sum that reaches its
 * threshold is logged and, if the deployment selects it, also reported to Facebook as a purchase,
 * which the app may put off. OnAdsImpression first moves to the main thread, so that its steps of
 * reading and then writing stored values do not interleave.
 */
#include "sdk/core/ads/AdImpressionController.h"

#include "engine/tasks/Threads.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/analytics/AdRevenue.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/AppProperty.h"
#include "sdk/core/values/Dates.h"
#include <cmath>

namespace sdk
{

static const PropertyKey FbDateKey = PropertyKey::General("fb_ad_revenue_previous_date"); // UTC, 20240531
static const PropertyKey Total001Key = PropertyKey::General("total_ad_revenue_001", "financial");
static const PropertyKey Total020Key = PropertyKey::General("total_ad_revenue_020", "financial");
// Grows while the app withholds purchases and returns to 0 with the next one reported.
static const PropertyKey DeferredPurchaseKey = PropertyKey::General("deferred_total_fb_ad_revenue");

// More than a test: it also logs the event and an exception. A value equal to the threshold is
// already abnormal.
static bool IsAbnormal(const ImpressionData& impression)
{
    if (impression.PublisherRevenue < KivoAnalytics::Instance().Config().abnormal_revenue_threshold)
        return false;
    KivoAnalytics::Instance().LogEvent("tch_ad_rev_value_abnormal", {{"ad_platform", impression.Platform},
                                                                     {"value", impression.PublisherRevenue},
                                                                     {"currency", impression.Currency},
                                                                     {"ad_format", impression.UnitFormat},
                                                                     {"ad_source", impression.NetworkName},
                                                                     {"ad_unit_name", impression.UnitId},
                                                                     {"country", impression.Country},
                                                                     {"precision", impression.Precision}});
    KivoAnalytics::Instance().LogException(std::runtime_error("abnormal revenue"));
    return true;
}

static void StoreFacebookDay(const ImpressionData& impression)
{
    const int today = DateTimeUtils::yyyyMMddUtcNum();
    // Compares the network name without regard to case, and writes only at the first such
    // impression of a day.
    if (engine::ToLowerAscii(impression.NetworkName) == "facebook" && AppProperty::Get(FbDateKey, 0) != today)
        AppProperty::Set(FbDateKey, today);
}

// Turns a date such as 20240531 into 2024, 5 and 31 and counts its days since 1970. Subtracting
// the plain numbers would fail across months: 20240601 - 20240531 is 70, not 1.
static long long DayNumber(int date)
{
    using namespace std::chrono;
    return sys_days(year(date / 10000) / (date / 100 % 100) / (date % 100)).time_since_epoch().count();
}

std::optional<int> AdImpressionController::GetFbAdRevenueTotalDays()
{
    const int last = AppProperty::Get(FbDateKey, 0);
    const int days = int(DayNumber(DateTimeUtils::yyyyMMddUtcNum()) - DayNumber(last));
    // Zero means today. With nothing stored `last` is 0 and the computed days are dropped;
    // negative days, after the clock was set back, give nullopt too.
    return last > 0 && days >= 0 ? std::optional(days) : std::nullopt;
}

// Reports ad revenue to Facebook as a purchase. Amounts that the app withholds are added to the next one.
static void ReportPurchase(double total, int trigger, const ImpressionData& impression)
{
    const double deferred = AppProperty::Get(DeferredPurchaseKey, 0.0), totalWithDeferred = total + deferred;
    // Stays true unless the app's delegate says otherwise. The delegate is asked about the new
    // amount alone, without the deferred one.
    bool isReported = true;
    KivoSdk::UseDelegate(
        &IKivoSdkProtocol::AnalyticsDelegate, "ShouldReportPurchase failed",
        [&](IAnalyticsDelegate& app) { isReported = app.ShouldReportPurchase(total, impression); });
    if (!isReported)
    {
        Log::D(engine::Format("[REVENUE][FB_PURCHASE] Deferred threshold revenue. added={0}, previous={1}, "
                              "updated={2}",
                              total, deferred, totalWithDeferred),
               "Ads");
        // With 0.02 deferred and 0.01 new, 0.03 is stored and goes into the next decision.
        return AppProperty::Set(DeferredPurchaseKey, totalWithDeferred);
    }
    Log::D(engine::Format("[REVENUE][FB_PURCHASE] Reporting purchase with deferred revenue. threshold={0}, "
                          "deferred={1}, final={2}, trigger={3}",
                          total, deferred, totalWithDeferred, trigger),
           "Ads");
    KivoAnalytics::Instance().LogEvent(
        "app_purchase", {{"value", totalWithDeferred}, {"currency", impression.Currency}},
        {.Capabilities = AnalyticsCapabilities{AnalyticsCapabilities::Facebook}});
    AppProperty::Set(DeferredPurchaseKey, 0);
}

// `trigger`: the value of Deployment::PurchaseEventTrigger at which this sum is also reported as a purchase.
static void AccumulateAndReport(const PropertyKey& sum, double threshold,
                                void (*report)(const AdRevenue::Sum&), int trigger,
                                const ImpressionData& impression)
{
    // No value means that the sum is still below its threshold.
    const std::optional<double> total = AdRevenue::AccumulateRevenue(sum, impression, threshold);
    if (!total)
        return;
    report({.Value = *total, .Currency = impression.Currency, .AdPlatform = impression.Platform});
    // The trigger selects at most one of the two sums, 1 for 0.01 and 2 for 0.2, so the same
    // revenue is not reported as a purchase twice. With another number no purchase is reported.
    const int configured = KivoSdk::Deployment().PurchaseEventTrigger;
    if (configured != trigger)
        return Log::D(
            engine::Format("[REVENUE][FB_PURCHASE] Skip threshold handling due to trigger mismatch. "
                           "configured={0}, expected={1}, thresholdRevenue={2}",
                           configured, trigger, *total),
            "Ads");
    ReportPurchase(*total, trigger, impression);
}

void AdImpressionController::OnAdsImpression(const ImpressionData& impression)
{
    // The impression is copied into the lambda, because the caller's object may be gone when it
    // runs.
    if (!engine::IsOnMainThread())
        return engine::PostToMain([impression] { OnAdsImpression(impression); });
    // Infinity needs its own test as it is greater than 0; once added, it would stay in the stored
    // sums.
    if (!(impression.PublisherRevenue > 0) || std::isinf(impression.PublisherRevenue)) // also rejects NaN
        return Log::W("trackAdjustRevenue publisherRevenue <= 0", "Ads");
    // Has to come before the sums, which persist and would carry an implausible amount along.
    if (IsAbnormal(impression))
        return;
    KivoAnalytics::Instance().TrackAdRevenue(impression);
    StoreFacebookDay(impression);
    // The sums are independent and each impression counts in both: 0.05 reaches the first
    // threshold by itself, but is only a quarter of the second.
    AccumulateAndReport(Total001Key, 0.01, AdRevenue::LogAdRevenue001, 1, impression);
    AccumulateAndReport(Total020Key, 0.2, AdRevenue::LogAdRevenue020, 2, impression);
    AdRevenue::AccumulateAndLogExtendedAdRevenue(impression);
}

} // namespace sdk
