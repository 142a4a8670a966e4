/*
 * Turns the untyped payloads of native ad events into typed records. RelayEvent::FromPayload picks
 * the kind of event and reads the ad from `ad`, or from `loadFailedInfo` for a failed load; both
 * ways share ReadCommonMembers. The helpers report bad input as std::invalid_argument, which
 * ConvertErrors turns into a StrataAdsException with the code AdObjectConversionFailed.
 */
#include "sdk/ads/bridge/StrataAdRecords.h"

#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/ads/bridge/StrataAdsException.h"
#include <cmath>
#include <map>

namespace sdk::StrataAds
{

// Parses the name or the number of an enumerator.
template <class Enum> static std::optional<Enum> ParseEnum(const std::string& name)
{
    // The name takes a detour through JSON, where FromJson matches it to an enumerator. Empty text
    // is refused explicitly, and so is a result that carries an error message.
    Enum value{};
    const engine::JsonResult result = engine::FromJson(engine::ToJson(name), value);
    return !name.empty() && result && result.error.empty() ? std::optional(value) : std::nullopt;
}

std::optional<AdPlatformType> ParseAdPlatform(const std::string& text)
{
    // " max " becomes "MAX" before the lookup, as the enumerators are all upper case.
    return ParseEnum<AdPlatformType>(engine::ToUpperAscii(engine::Trim(text)));
}

template <class Enum> static Enum ValueOrThrow(std::optional<Enum> value, const char* kind)
{
    if (!value)
        throw std::invalid_argument(std::string(kind) + " is not a valid enum value");
    return *value;
}

static AdType ReadAdType(const KivoValue& map)
{
    const std::string name = map["ad_type"].ToText();
    // "Native" isn't the name of an enumerator, so it is mapped by hand. TestAds sends it for
    // native interstitials.
    return engine::ToLowerAscii(name) == "native" ? AdType::NativeInterstitial
                                                  : ValueOrThrow(ParseEnum<AdType>(name), "AdType");
}

// Returns a member that must be a number; null counts as 0.
static const KivoValue& ReadNumber(const KivoValue& map, const char* key)
{
    const KivoValue& value = map[key];
    // NAN is the fallback for a value that can't be read as a number, which tells it apart from a
    // real 0.
    if (!value.IsNull() && std::isnan(value.ToDouble(NAN)))
        throw std::invalid_argument(engine::Format("{0} is not a number: {1}", key, value));
    return value;
}

// Reads the common members. Throws if a required one is missing; the first of these has the engine id.
static StrataAd ReadCommonMembers(const KivoValue& map, std::initializer_list<const char*> required)
{
    // All keys are checked before any is read. A payload that isn't a map fails on the first key.
    for (const char* key : required)
        if (!map.If<KivoMap>() || !map.If<KivoMap>()->Find(key))
            throw std::invalid_argument(std::string("Map中缺少必要的键: ") + key);
    StrataAd ad;
    ad.EngineId = ReadNumber(map, *required.begin()).ToInt();
    ad.AdType = ReadAdType(map);
    ad.AdPlatform = ValueOrThrow(ParseAdPlatform(map["ad_platform"].ToText()), "AdPlatformType");
    ad.AdUnitId = map["ad_unit_id"].ToText();
    ad.WaterfallName = map["waterfall_name"].ToText();
    return ad;
}

template <class Read> static auto ConvertErrors(const char* name, Read read)
{
    try
    {
        return read();
    }
    catch (const std::invalid_argument& error)
    {
        // Other types of exception pass through unchanged. A missing revenue gives
        // "从Map转换到StrataAd失败: Map中缺少必要的键: revenue".
        throw StrataAdsException(StrataAdsErrorCode::AdObjectConversionFailed,
                                 engine::Format("从Map转换到{0}失败: {1}", name, error.what()));
    }
}

StrataAd StrataAd::FromMap(const KivoValue& map)
{
    return ConvertErrors("StrataAd", [&] {
        StrataAd ad =
            ReadCommonMembers(map, {"engine_id", "ad_type", "ad_platform", "ad_unit_id", "revenue"});
        ad.Revenue = ReadNumber(map, "revenue").ToDouble();
        ad.Format = map["format"].ToText();
        ad.Placement = map["placement"].ToText();
        ad.NetworkName = map["network_name"].ToText();
        ad.NetworkPlacement = map["network_placement"].ToText();
        ad.CreativeId = map["creative_id"].ToText();
        ad.AdReviewCreativeId = map["ad_review_creative_id"].ToText();
        const KivoValue& context = map["context"];
        ad.SaUnitId = context["sa_unit_id"].ToText();
        // Stays empty when absent, which tells StrataAdsEngine::Accept that it can't check the
        // event for duplicates.
        if (!context["ad_trace_id"].IsNull())
            ad.AdTraceId = ReadNumber(context, "ad_trace_id").ToInt();
        return ad;
    });
}

static std::optional<StrataError> ReadError(const KivoValue& map)
{
    // Without a map, no error was reported, as for a successful event.
    if (!map.If<KivoMap>())
        return {};
    return StrataError{int(map["error_code"].ToInt()), map["message"].ToText(), map["info"].ToText(),
                       map["waterfall_name"].ToText()};
}

std::optional<RelayEvent> RelayEvent::FromPayload(const KivoValue& payload)
{
    using enum Kind;
    static const std::map<std::string, Kind> kinds{
        {"onAdLoaded", AdLoaded},           {"onAdDisplayed", AdDisplayed},
        {"onAdHidden", AdHidden},           {"onAdClicked", AdClicked},
        {"onAdLoadFailed", AdLoadFailed},   {"onAdDisplayFailed", AdDisplayFailed},
        {"onAdRevenuePaid", AdRevenuePaid}, {"onUserRewarded", UserRewarded}};
    auto kind = kinds.find(payload["type"].ToText());
    // Not a failure: "onBannerAdExpanded" from the mock, for one, has no kind here, and the
    // service ignores it.
    if (kind == kinds.end())
        return {};
    if (kind->second != AdLoadFailed)
        return RelayEvent{kind->second, StrataAd::FromMap(payload["ad"]), ReadError(payload["error"])};
    const KivoValue& info = payload["loadFailedInfo"];
    // StrataAd::FromMap would insist on "engine_id" and "revenue", which a failed load need not
    // have.
    return ConvertErrors("LoadFailedInfo", [&] {
        return RelayEvent{AdLoadFailed,
                          ReadCommonMembers(info, {"engineId", "ad_platform", "ad_type", "ad_unit_id"}),
                          ReadError(info["error"])};
    });
}

} // namespace sdk::StrataAds
