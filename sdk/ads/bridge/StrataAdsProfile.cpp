/*
 * Serializes the settings of the native ads SDK and of single ads to the JSON that is sent over
 * the channel. ToJson has the keys in the clear, for the request itself; ToText is the redacted
 * form for logs and error contexts.
 */
#include "sdk/ads/bridge/StrataAdsProfile.h"

#include "engine/values/Format.h"
#include "sdk/core/log/Secrets.h"

namespace sdk::StrataAds
{

static KivoValue OrNull(const std::optional<std::string>& text)
{
    // An unset option is written as an explicit null, so its key is still present.
    return text ? KivoValue(*text) : KivoValue();
}

template <class Items> static KivoList ListOf(const Items& items)
{
    KivoList list;
    for (const auto& item : items)
        list.emplace_back(engine::ToText(item));
    return list;
}

// Being no template, this overload wins over the one above for segments. {1, {2, 3}} becomes {"k":
// 1, "v": [2, 3]}.
static KivoList ListOf(const std::vector<std::pair<int, std::vector<int>>>& segments)
{
    KivoList list;
    for (const auto& [key, values] : segments)
        list.emplace_back(KivoMap{{"k", key}, {"v", KivoList(values.begin(), values.end())}});
    return list;
}

std::string StrataAdsProfile::ToJson() const
{
    KivoMap map{{"ad_platforms", ListOf(AdPlatforms)},
                {"max_sdk_key", MaxSdkKey},
                {"iron_source_sdk_key", OrNull(IronSourceSdkKey)},
                {"pangle_app_id", OrNull(PangleAppId)},
                {"amazon_app_id", OrNull(AmazonAppId)},
                {"pubmatic_store_url", OrNull(PubmaticStoreUrl)},
                {"uid2_token", OrNull(Uid2Token)},
                {"user_id", UserId},
                {"tp_creative_key", TpCreativeKey},
                {"debug_mode", DebugMode},
                {"segments", KivoMap{{"segments", ListOf(Segments)}}},
                {"max_disable_b2b_ad_unit_ids", ListOf(MaxDisableB2BAdUnitIds)}};
    // Unlike the optional keys above, this one is left out altogether when there is nothing to
    // send.
    if (!ClientBidderProfiles.empty())
        map.Set("client_bidder_profiles", ClientBidderProfiles);
    map.Set("force_load_failed", false);
    return engine::ToJson(map);
}

std::string StrataAdsProfile::ToText() const
{
    return RedactSecrets(ToJson()); // the configs of client bidders can have keys, too
}

std::string StrataAdsConfigJson(AdPlatformType platform, const std::string& adUnitId,
                                const std::optional<std::string>& amazonSlotId, const std::string& saUnitId)
{
    KivoMap config{{"ad_platform", engine::ToText(platform)}, {"ad_unit_id", adUnitId}};
    // Without a slot, the key is omitted rather than set to null.
    if (amazonSlotId)
        config.Set("ad_amz_slot_id", *amazonSlotId);
    return engine::ToJson(KivoMap{{"strategy", 0}, {"sa_unit_id", saUnitId}, {"config", config}});
}

} // namespace sdk::StrataAds
