#include "sdk/core/ads/AdReports.h"

#include "engine/core/Clock.h"
#include "engine/core/Format.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/storage/AppProperty.h"
#include <sstream>

namespace sdk
{

static const PropertyKey UserRewardedCountKey = PropertyKey::General("user_rewarded_count");

namespace
{
// Parameters of each event, in order. INFO stands for those in `Info`.
constexpr const char* OfLoad =
    "ad_waterfall item_category duration i2ld INFO sa_unit_id profile_id currency value";
constexpr const char* OfFailedLoad = "item_category item_name ad_waterfall duration error_code";
constexpr const char* OfFailedShow =
    "item_category item_name ad_creative_id ad_placement duration error_code";
constexpr const char* OfShow =
    "INFO sa_unit_id profile_id ad_trace_id duration value item_category item_name";
constexpr const char* OfNativeShow = "INFO duration item_category item_name";
constexpr const char* OfClick = "INFO ad_trace_id currency value duration item_category item_name";
constexpr const char* OfBannerClick = "INFO currency value duration item_category item_name ad_network_name";
constexpr const char* OfEnd = "item_category duration INFO sa_unit_id profile_id ad_trace_id currency value";
constexpr const char* OfReward = "INFO ad_trace_id currency value duration item_category";
constexpr const char* Info =
    "ad_platform ad_source ad_unit_name ad_creative_id review_creative_id ad_placement";

using AdEventData = const KivoMap&;

struct Reporter
{
    const Ads& ads;
    double idleSince = engine::Clock::Real();
    double loadingSince = idleSince, loadedSince = idleSince, shownSince = idleSince;

    std::string Scene() const { return ValueOrUnknown(ads.Scene()); }
    void Send(const std::string& event, AdEventData told, const char* names, double since, KivoMap known = {},
              const std::string& before = "") const;

private:
    KivoValue Find(const std::string& name, AdEventData told) const;
};
} // namespace

static long long MillisecondsSince(double moment)
{
    return (engine::Clock::Real() - moment) * 1000;
}

// Returns the value of an event parameter; null: leave it out.
KivoValue Reporter::Find(const std::string& name, AdEventData told) const
{
    if (name == "sa_unit_id" || name == "profile_id" || name == "ad_trace_id")
        return ads.Type == AdType::Native ? KivoValue() : told[name];
    if (name == "item_category" || name == "item_name")
        return Scene();
    if (name == "i2ld")
        return MillisecondsSince(idleSince);
    if (name == "currency")
        return "USD";
    if (name == "value")
        return told["ad_revenue"].ToDouble();
    if (name == "error_code")
        return told["ad_error_code"].ToText("Unknown");
    return ValueOrUnknown(told[name == "ad_placement" ? "ad_network_placement" : name].ToText());
}

void Reporter::Send(const std::string& event, AdEventData told, const char* names, double since,
                    KivoMap known, const std::string& before) const
{
    static constexpr const char* prefixes[] = {"bads_", "iads_", "rads_", "mads_", "nads_"};
    const std::string prefix = prefixes[int(ads.Type)], name = before + prefix + event;
    known.Set("duration", MillisecondsSince(since));
    std::string all = names;
    if (size_t info = all.find("INFO"); info != std::string::npos)
        all.replace(info, 4, Info);
    KivoMap parameters;
    std::istringstream rest(all);
    for (std::string part; rest >> part;)
        if (KivoValue value = known.Find(part) ? known[part] : Find(part, told); !value.IsNull())
            parameters.Set(part,
                           value.If<std::string>() ? KivoValue(TruncatedParameter(value.ToText())) : value);
    KivoAnalytics::Instance().LogEvent(name, parameters);
    if (names == OfFailedShow)
        return Log::D(
            engine::Format("{0}display_failed creativeId:{1} errorCode:{2} networkName:{3} duration:{4}",
                           prefix, told["ad_creative_id"], parameters["error_code"], told["ad_network_name"],
                           known["duration"]),
            "Ads");
    Log::D(engine::Format("{0} creativeId:{1} networkName:{2} scene:{3} duration:{4}", name,
                          told["ad_creative_id"], told["ad_network_name"], Scene(), known["duration"]),
           "Ads");
}

// The placement reported by the ads SDK, or else the requested scene.
static std::string PlaceOf(const Reporter& ad, AdEventData told)
{
    const std::string placement = told["ad_placement"].ToText();
    return placement.empty() ? ad.Scene() : placement;
}

static void ObserveClicks(Ads& ads, const std::shared_ptr<Reporter>& reporter)
{
    ads.clicked.Connect(&ads, [reporter](AdEventData told) {
        const bool isBanner = reporter->ads.Type == AdType::Banner;
        KivoMap known{{"item_category", PlaceOf(*reporter, told)}};
        if (isBanner)
            known.Set("item_name", told["ad_unit_name"]);
        reporter->Send("clk", told, isBanner ? OfBannerClick : OfClick, reporter->shownSince, known);
    });
}

static void ObserveLoads(Ads& ads, const std::shared_ptr<Reporter>& reporter)
{
    ads.loaded.Connect(&ads, [reporter](AdEventData told) {
        reporter->Send("loaded", told, OfLoad, reporter->loadingSince);
        reporter->loadedSince = engine::Clock::Real();
    });
    ads.loadFailed.Connect(&ads, [reporter](AdEventData told) {
        reporter->Send("failed", told, OfFailedLoad, reporter->loadingSince,
                       {{"item_category", "load"}, {"item_name", "not_set"}});
    });
}

static void ObserveShows(Ads& ads, const std::shared_ptr<Reporter>& reporter)
{
    ads.displayed.Connect(&ads, [reporter](AdEventData told) {
        reporter->Send("imp", told, reporter->ads.Type == AdType::Native ? OfNativeShow : OfShow,
                       reporter->loadedSince, {{"item_category", PlaceOf(*reporter, told)}});
    });
    ads.displayFailed.Connect(&ads, [reporter](AdEventData told) {
        reporter->Send("failed", told, OfFailedShow, reporter->loadedSince,
                       {{"item_category", "imp"}, {"item_name", told["ad_network_name"].ToText("unknown")}});
    });
    ads.hidden.Connect(&ads, [reporter](AdEventData told) {
        reporter->Send("close", told, OfEnd, reporter->shownSince);
        reporter->idleSince = engine::Clock::Real();
    });
    ads.rewarded.Connect(&ads, [reporter](AdEventData told) {
        reporter->Send("rewarded", told, OfReward, reporter->shownSince);
        const int before = AppProperty::Get(UserRewardedCountKey, 0);
        if (before == 0)
            reporter->Send("rewarded", told, OfReward, reporter->shownSince, {}, "first_");
        AppProperty::Set(UserRewardedCountKey, before + 1);
    });
}

// For banners only load requests and clicks are logged here; AdsController logs when they show and hide.
void AdReports::Observe(Ads& ads)
{
    auto reporter = std::make_shared<Reporter>(ads);
    ads.state.Connect(&ads, [reporter](AdState state) {
        if (state == AdState::Loading)
            reporter->loadingSince = engine::Clock::Real();
    });
    ads.loadRequested.Connect(
        &ads, [reporter] { reporter->Send("load", {}, "item_category", reporter->loadingSince); });
    ads.showRequested.Connect(&ads, [reporter](AdCause result) {
        if (IsSuccess(result))
            reporter->shownSince = engine::Clock::Real();
    });
    ObserveClicks(ads, reporter);
    if (ads.Type == AdType::Banner)
        return;
    ObserveLoads(ads, reporter);
    ObserveShows(ads, reporter);
}

static const char* FormatOf(AdType type)
{
    return type == AdType::Rewarded ? "REWARDED" : type == AdType::Native ? "NATIVE" : "INTER";
}

long long AdReports::NextOpportunityNumber()
{
    static long long sequence = 0;
    return ++sequence;
}

void AdReports::LogOpportunity(AdType type, const std::string& scene, AdCause result, long long milliseconds,
                               long long sequence, bool wasReady)
{
    KivoAnalytics::Instance().LogKivoEvent("ad_opportunity", {{"item_category", ToOpportunityResult(result)},
                                                              {"ad_format", FormatOf(type)},
                                                              {"scene", scene},
                                                              {"duration", milliseconds},
                                                              {"seq", sequence},
                                                              {"ad_ready", wasReady ? "true" : "false"}});
}

void AdReports::LogWaiting(AdType type, const std::string& scene, long long sequence)
{
    KivoAnalytics::Instance().LogKivoEvent(
        "ad_opportunity_waiting",
        {{"ad_format", FormatOf(type)}, {"scene", scene}, {"seq", sequence}, {"ad_ready", "false"}});
}

} // namespace sdk
