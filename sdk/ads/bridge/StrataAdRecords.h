#pragma once

#include "sdk/core/values/KivoValue.h"
#include <optional>

namespace sdk::StrataAds
{

// Not the SDK's own AdType, which has other numbers.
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

// By its name in any letters, or by its number.
std::optional<AdPlatformType> AdPlatformIn(const std::string& text);

// One advertisement, as the phone reports it.
struct StrataAd
{
    long long EngineId = 0;
    StrataAds::AdType AdType = StrataAds::AdType::Banner;
    AdPlatformType AdPlatform = AdPlatformType::INVALID;
    double Revenue = 0; // in USD
    std::string AdUnitId, Format, WaterfallName, Placement, NetworkName, NetworkPlacement;
    std::string CreativeId, AdReviewCreativeId, SaUnitId;
    std::optional<long long> AdTraceId; // a new one for each load

    // Throws StrataAdsException for what is missing or makes no sense.
    static StrataAd FromMap(const KivoValue& map);
};

struct StrataError
{
    int ErrorCode = 0;
    std::string Message, Info, WaterfallName;
};

// What has happened to one. A load that failed has no more of the ad than its engine, type, platform and
// unit; it is `LoadFailedInfo`, and the kinds are the events `AdLoaded` to `UserRewarded`.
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

    Kind What = Kind::AdLoaded;
    StrataAd Ad;
    std::optional<StrataError> Error = {};

    // None for a kind that nobody needs. Throws as FromMap does.
    static std::optional<RelayEvent> FromPayload(const KivoValue& payload);
};

} // namespace sdk::StrataAds
