#pragma once

#include "sdk/core/values/KivoValue.h"
#include <optional>

namespace sdk::StrataAds
{

// Ad formats with the numbers of the native ads SDK. sdk::AdType has other numbers.
enum class AdType { Banner, Interstitial, NativeInterstitial, Rewarded, MRec };
enum class AdPlatformType {
    ADMOB,
    AMZ,
    FB,
    ULP,
    MAX,
    TP,
    PANGLE,
    FACEBOOK,
    STRATA_BIDDING,
    MOCK,
    INVALID,
    TEST
};

// Parses a name, in upper or lower case, or a number. Returns nullopt for anything else.
std::optional<AdPlatformType> ParseAdPlatform(const std::string& text);

// An ad, as reported by the native ads SDK.
struct StrataAd
{
    long long EngineId = 0;
    StrataAds::AdType AdType = StrataAds::AdType::Banner;
    AdPlatformType AdPlatform = AdPlatformType::INVALID;
    double Revenue = 0; // in USD
    std::string AdUnitId, Format, WaterfallName, Placement, NetworkName, NetworkPlacement;
    std::string CreativeId, AdReviewCreativeId, SaUnitId;
    std::optional<long long> AdTraceId; // a new one for each load

    // Throws StrataAdsException for missing or invalid members.
    static StrataAd FromMap(const KivoValue& map);
};

struct StrataError
{
    int ErrorCode = 0;
    std::string Message, Info, WaterfallName;
};

// An event of an ad. For AdLoadFailed, `Ad` has only its engine id, type, platform, unit and waterfall.
struct RelayEvent
{
    enum class Kind {
        AdLoaded,
        AdDisplayed,
        AdHidden,
        AdClicked,
        AdLoadFailed,
        AdDisplayFailed,
        AdRevenuePaid,
        UserRewarded
    };

    Kind Type = Kind::AdLoaded;
    StrataAd Ad;
    std::optional<StrataError> Error = {};

    // Returns nullopt for an unknown type of event. Throws StrataAdsException for invalid members.
    static std::optional<RelayEvent> FromPayload(const KivoValue& payload);
};

} // namespace sdk::StrataAds
