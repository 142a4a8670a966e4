/*
 * Turns an ad's signals into analytics events, whose parameters are picked by name from the
 * event's data, the ad and a few overrides. Observe gives the ad one shared Reporter. Its four
 * timestamps link the events: handlers set them as the ad goes from loading to loaded, shown and
 * idle, and later handlers measure durations from them. Send and SendShowFailed collect the
 * parameters through ParametersOf and ValueOf, then log. The opportunity functions stand apart:
 * they describe one request to show an ad, marked by its sequence number.
 */
#include "sdk/core/ads/AdReports.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/device/PlatformUtils.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/PlatformServices.h"
#include "sdk/core/storage/AppProperty.h"
#include <algorithm>
#include <sstream>

namespace sdk
{

using AdReports::MillisecondsSince;

static const PropertyKey UserRewardedCountKey = PropertyKey::General("user_rewarded_count");

namespace
{
// Names of each event's parameters, in order.
const std::string AdInfo =
    " ad_platform ad_source ad_unit_name ad_creative_id review_creative_id ad_placement ";
// AdInfo begins and ends with a space, so other names can be joined to it on either side. Without
// these spaces two names would merge into one.
const std::string LoadParameters =
    "ad_waterfall item_category duration i2ld" + AdInfo + "sa_unit_id profile_id currency value";
const std::string LoadFailedParameters = "item_category item_name ad_waterfall duration error_code";
const std::string ShowFailedParameters =
    "item_category item_name ad_creative_id ad_placement duration error_code";
const std::string ShowParameters =
    AdInfo + "sa_unit_id profile_id ad_trace_id duration value item_category item_name";
const std::string NativeShowParameters = AdInfo + "duration item_category item_name";
const std::string ClickParameters = AdInfo + "ad_trace_id currency value duration item_category item_name";
const std::string BannerClickParameters =
    AdInfo + "currency value duration item_category item_name ad_network_name";
const std::string CloseParameters =
    "item_category duration" + AdInfo + "sa_unit_id profile_id ad_trace_id currency value";
const std::string RewardParameters = AdInfo + "ad_trace_id currency value duration item_category";

// Indexed by the value of AdType, so the order must match the enum: Rewarded is 2 and gives
// "rads_".
constexpr const char* TypePrefixes[] = {"bads_", "iads_", "rads_", "mads_", "nads_"};

using AdEventData = const KivoMap&;

// Logs the events of one ad.
struct Reporter
{
    const Ads& ads;
    const std::string typePrefix = TypePrefixes[int(ads.Type)];
    // In seconds of Clock::Real(). It must be declared before the next three, which start from it.
    double idleSince = engine::Clock::Real();
    double loadingSince = idleSince, loadedSince = idleSince, shownSince = idleSince;

    std::string Scene() const { return ValueOrUnknown(ads.Scene()); }
    // Takes the parameters with these names from `overrides`, or else from `data` and the ad.
    void Send(const std::string& event, AdEventData data, const std::string& names, double startedAt,
              KivoMap overrides = {}, const std::string& prefix = "") const;
    void SendShowFailed(AdEventData data) const;

private:
    KivoValue ValueOf(const std::string& name, AdEventData data) const;
    KivoMap ParametersOf(AdEventData data, const std::string& names, const KivoMap& overrides) const;
};
} // namespace

long long AdReports::MillisecondsSince(double moment)
{
    return (long long)((engine::Clock::Real() - moment) * 1000);
}

// Returns the value of an event parameter; null: leave it out.
KivoValue Reporter::ValueOf(const std::string& name, AdEventData data) const
{
    // These IDs are left out when empty, and for native ads in any case, whereas the texts at the
    // end of this method still go through ValueOrUnknown.
    if (name == "sa_unit_id" || name == "profile_id" || name == "ad_trace_id")
        return ads.Type == AdType::Native || data[name] == "" ? KivoValue() : data[name];
    if (name == "item_category" || name == "item_name")
        return Scene();
    if (name == "i2ld")
        return MillisecondsSince(idleSince);
    if (name == "currency")
        return "USD";
    if (name == "value")
        return data["ad_revenue"].ToDouble();
    if (name == "error_code")
        return data["ad_error_code"].ToText("Unknown");
    // The parameter ad_placement is read from ad_network_placement. The entry of the data that is
    // itself called ad_placement is used by PlacementOf, for item_category.
    return ValueOrUnknown(data[name == "ad_placement" ? "ad_network_placement" : name].ToText());
}

// Walks the space-separated names and asks ValueOf only for those without an override. An override
// whose name isn't in the list is ignored, and a null value leaves the parameter out.
KivoMap Reporter::ParametersOf(AdEventData data, const std::string& names, const KivoMap& overrides) const
{
    KivoMap parameters;
    std::istringstream rest(names);
    for (std::string name; rest >> name;)
        if (KivoValue value = overrides.Find(name) ? overrides[name] : ValueOf(name, data); !value.IsNull())
            parameters.Set(name,
                           value.If<std::string>() ? KivoValue(TruncatedParameter(value.ToText())) : value);
    return parameters;
}

void Reporter::Send(const std::string& event, AdEventData data, const std::string& names, double startedAt,
                    KivoMap overrides, const std::string& prefix) const
{
    const std::string name = prefix + typePrefix + event;
    // Replaces any duration from the caller. The event contains it only if `names` lists it, but
    // the debug log prints it in any case.
    overrides.Set("duration", MillisecondsSince(startedAt));
    KivoAnalytics::Instance().LogEvent(name, ParametersOf(data, names, overrides));
    Log::D(engine::Format("{0} creativeId:{1} networkName:{2} scene:{3} duration:{4}", name,
                          data["ad_creative_id"], data["ad_network_name"], Scene(), overrides["duration"]),
           "Ads");
}

void Reporter::SendShowFailed(AdEventData data) const
{
    // Load and show failures share one event name, such as "iads_failed". The item_category tells
    // them apart: "load" or, here, "imp".
    const KivoMap parameters = ParametersOf(data, ShowFailedParameters,
                                            {{"item_category", "imp"},
                                             {"item_name", data["ad_network_name"].ToText("unknown")},
                                             {"duration", MillisecondsSince(loadedSince)}});
    KivoAnalytics::Instance().LogEvent(typePrefix + "failed", parameters);
    Log::D(engine::Format("{0}display_failed creativeId:{1} errorCode:{2} networkName:{3} duration:{4}",
                          typePrefix, data["ad_creative_id"], parameters["error_code"],
                          data["ad_network_name"], parameters["duration"]),
           "Ads");
}

// The placement reported by the ads SDK, or else the requested scene.
static std::string PlacementOf(const Reporter& ad, AdEventData data)
{
    const std::string placement = data["ad_placement"].ToText();
    return placement.empty() ? ad.Scene() : placement;
}

static void ObserveClicks(Ads& ads, const std::shared_ptr<Reporter>& reporter)
{
    ads.clicked.Connect(&ads, [reporter](AdEventData data) {
        const bool isBanner = reporter->ads.Type == AdType::Banner;
        KivoMap overrides{{"item_category", PlacementOf(*reporter, data)}};
        if (isBanner)
            overrides.Set("item_name", data["ad_unit_name"]);
        // A banner names its ad unit as item_name, while for other types ValueOf fills in the
        // scene.
        reporter->Send("clk", data, isBanner ? BannerClickParameters : ClickParameters, reporter->shownSince,
                       overrides);
    });
}

static void ObserveLoads(Ads& ads, const std::shared_ptr<Reporter>& reporter)
{
    // An example of the durations: loading at 10 s, loaded at 13 s, on screen at 20 s and hidden
    // at 50 s gives 3000 ms for "loaded", 7000 for "imp" and 30000 for "close".
    ads.loaded.Connect(&ads, [reporter](AdEventData data) {
        reporter->Send("loaded", data, LoadParameters, reporter->loadingSince);
        reporter->loadedSince = engine::Clock::Real();
    });
    ads.loadFailed.Connect(&ads, [reporter](AdEventData data) {
        reporter->Send("failed", data, LoadFailedParameters, reporter->loadingSince,
                       {{"item_category", "load"}, {"item_name", "not_set"}});
    });
}

static void ObserveShows(Ads& ads, const std::shared_ptr<Reporter>& reporter)
{
    ads.displayed.Connect(&ads, [reporter](AdEventData data) {
        reporter->Send("imp", data,
                       reporter->ads.Type == AdType::Native ? NativeShowParameters : ShowParameters,
                       reporter->loadedSince, {{"item_category", PlacementOf(*reporter, data)}});
        reporter->shownSince = engine::Clock::Real();
    });
    ads.displayFailed.Connect(&ads, [reporter](AdEventData data) {
        reporter->SendShowFailed(data);
        reporter->idleSince = engine::Clock::Real();
    });
    ads.hidden.Connect(&ads, [reporter](AdEventData data) {
        reporter->Send("close", data, CloseParameters, reporter->shownSince);
        // The next "i2ld" counts from here: if this ad closes at 100 s and the next one is loaded
        // at 112.5 s, it is 12500.
        reporter->idleSince = engine::Clock::Real();
    });
    ads.rewarded.Connect(&ads, [reporter](AdEventData data) {
        reporter->Send("rewarded", data, RewardParameters, reporter->shownSince);
        // The count is kept in AppProperty and raised after sending, so the additional
        // "first_rads_rewarded" is sent only while the stored count is still 0.
        const int count = AppProperty::Get(UserRewardedCountKey, 0);
        if (count == 0)
            reporter->Send("rewarded", data, RewardParameters, reporter->shownSince, {}, "first_");
        AppProperty::Set(UserRewardedCountKey, count + 1);
    });
}

// For banners only load requests and clicks are logged here; AdsController logs when they show and hide.
void AdReports::Observe(Ads& ads)
{
    // The handlers own the reporter together, while the reporter only refers to the ad and doesn't
    // keep it alive.
    auto reporter = std::make_shared<Reporter>(ads);
    // Ads::Load sets this state before its request, so the time is known when the events arrive. A
    // Load while the state is already Loading changes nothing, and the earlier start is kept.
    ads.state.Connect(&ads, [reporter](AdState state) {
        if (state == AdState::Loading)
            reporter->loadingSince = engine::Clock::Real();
    });
    ads.loadRequested.Connect(
        &ads, [reporter] { reporter->Send("load", {}, "item_category", reporter->loadingSince); });
    // For banners this is the only source of shownSince, as they connect no `displayed` handler.
    // For other types it sets the time again once Show has succeeded.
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
    // The first number of each run is 1. The counter has no lock, so it relies on being called
    // from one thread.
    static long long sequence = 0;
    return ++sequence;
}

static void AddJvmHeap(KivoMap& parameters)
{
    const JvmHeap heap = PlatformServices::Query(&IDeviceAgent::GetJvmHeap).value_or(JvmHeap());
    // Implausible figures leave out all three parameters. A maximum of 0 would also break the
    // division below.
    if (heap.Max < 1 || heap.Total < 0 || heap.Free < 0)
        return;
    parameters.Set("jvm_heap_max_kb", heap.Max >> 10);
    parameters.Set("jvm_heap_total_kb", heap.Total >> 10);
    // The share of the maximum, not of the current total: with a maximum of 512 MB, a total of 256
    // and 64 free, it is (256 - 64) / 512 = 0.375.
    parameters.Set("jvm_heap_used_ratio",
                   std::clamp(double(heap.Total - heap.Free) / double(heap.Max), 0.0, 1.0));
}

void AdReports::LogOpportunity(AdType type, const std::string& scene, AdCause result, long long milliseconds,
                               long long sequence, bool wasReady)
{
    KivoMap parameters{{"item_category", ToOpportunityResult(result)},
                       {"ad_format", FormatOf(type)},
                       {"scene", scene},
                       {"duration", milliseconds},
                       {"seq", sequence},
                       {"ad_ready", wasReady ? "true" : "false"}};
    AddJvmHeap(parameters);
    KivoAnalytics::Instance().LogKivoEvent("ad_opportunity", std::move(parameters));
}

void AdReports::LogWaiting(AdType type, const std::string& scene, long long sequence, long long requestedAt)
{
    const char* name = type == AdType::Rewarded ? "rewarded_video"
                       : type == AdType::Native ? "native"
                                                : "interstitial";
    // The item_name packs the request into one text: number 7, a rewarded ad, scene "shop" and
    // time 1000 give "[7]#rewarded_video#shop#1000". LogOpportunity gets the same number when the
    // request ends, which links both events.
    KivoAnalytics::Instance().LogKivoEvent(
        "ad_opportunity_waiting",
        {{"item_name", engine::Format("[{0}]#{1}#{2}#{3}", sequence, name, scene, requestedAt)},
         {"ad_format", FormatOf(type)},
         {"scene", scene},
         {"seq", sequence},
         {"ad_ready", "false"}});
}

} // namespace sdk
