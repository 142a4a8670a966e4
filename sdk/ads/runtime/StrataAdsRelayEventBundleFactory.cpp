/*
 * Translates ad events of the native side into the data that analytics expects. Build makes the
 * parameters of an analytics event and hands failed loads and displays to Failure, which reports a
 * much smaller set. BuildRevenuePaidBundle describes a paid impression for AdImpressionController.
 * Neither changes the event or keeps any state.
 */
#include "sdk/ads/runtime/StrataAdsRelayEventBundleFactory.h"

#include "engine/values/Format.h"
#include "sdk/core/account/AccountDataStore.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/storage/KivoSettings.h"

namespace sdk
{

using StrataAds::RelayEvent;
using StrataAds::StrataAd;

static std::string UnitOf(const StrataAd& ad)
{
    return ad.SaUnitId.empty() ? "default" : ad.SaUnitId;
}

static KivoMap Failure(const RelayEvent& event)
{
    // The code is an empty text if the event carries no error, so the parameter is present in
    // either case.
    KivoMap bundle{{"ad_error_code", event.Error ? engine::ToText(event.Error->ErrorCode) : ""}};
    // A failed load is described by its waterfall, a failed display by the ad that couldn't be
    // shown.
    if (event.Type == RelayEvent::Kind::AdLoadFailed)
        bundle.Set("ad_waterfall", ValueOrUnknown(event.Ad.WaterfallName));
    else
    {
        bundle.Set("ad_creative_id", ValueOrUnknown(event.Ad.CreativeId));
        bundle.Set("ad_network_name", ValueOrUnknown(event.Ad.NetworkName));
        bundle.Set("ad_network_placement", ValueOrUnknown(event.Ad.NetworkPlacement));
    }
    return bundle;
}

KivoMap StrataAdsRelayEventBundleFactory::Build(const RelayEvent& event, const std::string& scene,
                                                const std::string& profileId)
{
    using enum RelayEvent::Kind;
    const StrataAd& ad = event.Ad;
    if (event.Type == AdLoadFailed || event.Type == AdDisplayFailed)
        return Failure(event);

    const bool isLoaded = event.Type == AdLoaded;
    // For these two events the caller's scene replaces a missing placement. With scene "shop" and
    // no placement, AdDisplayed reports "shop", while AdLoaded ignores the scene. The scene is
    // used as it is, even if empty.
    const bool knowsScene = event.Type == AdDisplayed || event.Type == UserRewarded;
    KivoMap bundle{{"ad_platform", engine::ToText(ad.AdPlatform)},
                   {"ad_source", ValueOrUnknown(ad.NetworkName)}};
    if (!isLoaded)
        bundle.Set("ad_network_name", ValueOrUnknown(ad.NetworkName));
    bundle.Set("ad_unit_name", ValueOrUnknown(ad.AdUnitId));
    if (isLoaded)
    {
        bundle.Set("ad_format", ValueOrUnknown(ad.Format));
        bundle.Set("ad_revenue", ad.Revenue);
        bundle.Set("ad_waterfall", ValueOrUnknown(ad.WaterfallName));
        bundle.Set("ad_network_name", ValueOrUnknown(ad.NetworkName));
    }
    bundle.Set("ad_creative_id", ValueOrUnknown(ad.CreativeId));
    bundle.Set("review_creative_id", ValueOrUnknown(ad.AdReviewCreativeId));
    bundle.Set("ad_placement", knowsScene && ad.Placement.empty() ? scene : ValueOrUnknown(ad.Placement));
    bundle.Set("ad_network_placement", ValueOrUnknown(ad.NetworkPlacement));
    if (!isLoaded)
        bundle.Set("ad_revenue", ad.Revenue);
    bundle.Set("sa_unit_id", UnitOf(ad));
    // Left out if empty, unlike in BuildRevenuePaidBundle, which passes an empty profile ID on.
    if (!profileId.empty())
        bundle.Set("profile_id", profileId);
    // Load events, native interstitials and ads without a trace ID don't get this parameter.
    if (!isLoaded && ad.AdTraceId && ad.AdType != StrataAds::AdType::NativeInterstitial)
        bundle.Set("ad_trace_id", *ad.AdTraceId);
    return bundle;
}

ImpressionData StrataAdsRelayEventBundleFactory::BuildRevenuePaidBundle(const StrataAd& ad,
                                                                        const std::string& profileId)
{
    const KivoSettings& settings = KivoSettings::Instance();
    // The revenue is passed on without conversion, so ad.Revenue has to be in US dollars already.
    // Version "1.4.0" with build number "27" gives the app version "1.4.0-27".
    return {.Platform = engine::ToText(ad.AdPlatform),
            .Id = ValueOrUnknown(ad.CreativeId),
            .UnitId = ValueOrUnknown(ad.AdUnitId),
            .Placement = ValueOrUnknown(ad.Placement),
            .UnitFormat = ValueOrUnknown(ad.Format),
            .Currency = "USD",
            .Country = ValueOrUnknown(AccountDataStore::Instance().CurrentDevice.DeviceCountry),
            .AppVersion = settings.Version.Get() + "-" + settings.BuildNumber.Get(),
            .PublisherRevenue = ad.Revenue,
            .ReviewCreativeId = ValueOrUnknown(ad.AdReviewCreativeId),
            .NetworkName = ValueOrUnknown(ad.NetworkName),
            .NetworkPlacementId = ValueOrUnknown(ad.NetworkPlacement),
            .Precision = "publisher_defined",
            .SaUnitId = UnitOf(ad),
            .ProfileId = profileId,
            .AdTraceId = ad.AdTraceId};
}

} // namespace sdk
