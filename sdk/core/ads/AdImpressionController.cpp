#include "sdk/core/ads/AdImpressionController.h"

#include "engine/core/Clock.h"
#include "engine/core/Format.h"
#include "engine/core/Texts.h"
#include "sdk/core/analytics/AdRevenue.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/AppProperty.h"
#include "sdk/core/values/Dates.h"
#include <cmath>

namespace sdk
{

static constexpr auto Tag = "Ads";

static const PropertyKey FbDateKey = PropertyKey::General("fb_ad_revenue_previous_date"); // 20240531
static const PropertyKey DeferredPurchaseKey = PropertyKey::General("deferred_total_fb_ad_revenue");

static bool IsAbnormal(const ImpressionData& impression)
{
    const auto config = RemoteConfigManager::Instance().GetObject<AnalyticsConfig>("analytics_config");
    if (impression.PublisherRevenue < config.abnormal_revenue_threshold)
        return false;
    KivoAnalytics::Instance().LogEvent("tch_ad_rev_value_abnormal", {{"ad_platform", impression.Platform},
                                                                     {"value", impression.PublisherRevenue},
                                                                     {"currency", impression.Currency},
                                                                     {"ad_format", impression.UnitFormat},
                                                                     {"ad_source", impression.NetworkName},
                                                                     {"ad_unit_name", impression.UnitId},
                                                                     {"country", impression.Country},
                                                                     {"precision", impression.Precision}});
    return true;
}

static void NoteFbDay(const ImpressionData& impression)
{
    const int today = DateTimeUtils::yyyyMMddUtcNum();
    if (engine::InSmallLetters(impression.NetworkName) == "facebook" &&
        AppProperty::Get(FbDateKey, 0) != today)
        AppProperty::Set(FbDateKey, today);
}

static long long DayNumber(int date)
{
    using namespace std::chrono;
    return sys_days(year(date / 10000) / (date / 100 % 100) / (date % 100)).time_since_epoch().count();
}

std::optional<int> AdImpressionController::GetFbAdRevenueTotalDays()
{
    const int last = AppProperty::Get(FbDateKey, 0);
    const int days = int(DayNumber(DateTimeUtils::yyyyMMddUtcNum()) - DayNumber(last));
    return last > 0 && days >= 0 ? std::optional(days) : std::nullopt;
}

// ---------------------------------------------------------------- what has come together

namespace
{
struct Threshold
{
    double amount;
    PropertyKey total;
    void (*report)(const AdRevenue::Sum& sum);
    int purchaseTrigger; // the app's setting with which it counts as a purchase
    const char* name;
};
} // namespace

// The social network learns of it as of a purchase, when the app agrees. What it refuses is added to the next.
static void ReportPurchase(double total, const ImpressionData& impression)
{
    IAnalyticsDelegate* app = KivoSdk::Protocol().AnalyticsDelegate();
    const double sum = total + AppProperty::Get(DeferredPurchaseKey, 0.0);
    const bool isReported = !app || app->ShouldReportPurchase(sum, impression);
    if (isReported)
        KivoAnalytics::Instance().LogEvent(
            "app_purchase", {{"value", sum}, {"currency", impression.Currency}},
            {.Capabilities = AnalyticsCapabilities{AnalyticsCapabilities::Facebook}});
    AppProperty::Set(DeferredPurchaseKey, isReported ? 0 : sum);
}

static void AddTo(const Threshold& threshold, const ImpressionData& impression)
{
    constexpr double MostBelievable = 100; // a sum beyond is a mistake, and begins anew
    const double revenue = impression.PublisherRevenue;
    double total = AppProperty::Get(threshold.total, 0.0) + revenue;
    if (total >= MostBelievable)
    {
        KivoAnalytics::Instance().LogException(
            std::runtime_error(engine::Format("PublisherRevenue {0} exceeds 100", threshold.name)));
        total = revenue >= MostBelievable ? 0 : revenue;
    }
    if (total >= threshold.amount)
    {
        threshold.report(
            {.Value = total, .Currency = impression.Currency, .AdPlatform = impression.Platform});
        if (KivoSdk::Deployment().PurchaseEventTrigger == threshold.purchaseTrigger)
            ReportPurchase(total, impression);
        total = 0;
    }
    AppProperty::Set(threshold.total, total);
}

void AdImpressionController::OnAdsImpression(const ImpressionData& impression)
{
    static const Threshold thresholds[] = {{0.01, PropertyKey::General("total_ad_revenue_001", "financial"),
                                            AdRevenue::LogAdRevenue001, 1, "001"},
                                           {0.2, PropertyKey::General("total_ad_revenue_020", "financial"),
                                            AdRevenue::LogAdRevenue020, 2, "020"}};

    if (!(impression.PublisherRevenue > 0) || std::isinf(impression.PublisherRevenue)) // or no number at all
        return Log::W("trackAdjustRevenue publisherRevenue <= 0", Tag);
    if (IsAbnormal(impression))
        return;
    KivoAnalytics::Instance().TrackAdRevenue(impression);
    NoteFbDay(impression);
    for (const Threshold& threshold : thresholds)
        AddTo(threshold, impression);
    AdRevenue::AccumulateAndLogExtendedAdRevenue(impression);
}

} // namespace sdk
