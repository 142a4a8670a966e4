#pragma once

#include "sdk/core/values/KivoValue.h"
#include <string>
#include <vector>

namespace sdk
{

// An id at an ad network, one for each platform.
struct PlatformId
{
    std::string Android, Ios;

    const std::string& Id() const { return Android; } // the SDK uses the Android ids on all platforms

    void Fields(auto& field) { field("a", Android), field("i", Ios); }

    friend bool operator==(const PlatformId&, const PlatformId&) = default;
};
using AdUnitId = PlatformId;

struct PlatformIds
{
    std::vector<std::string> Ios, Android;

    void Fields(auto& field) { field("ios", Ios), field("android", Android); }

    friend bool operator==(const PlatformIds&, const PlatformIds&) = default;
};

// A client-side bidder that takes part in the auction for an ad.
struct ClientBidderProfile
{
    std::string Id;
    int DefaultTimeoutMs = 10'000; // for its bid
    KivoMap Config;

    // Parses a JSON list. Skips entries without an id. Returns an empty list if `json` isn't a list.
    static std::vector<ClientBidderProfile> FromJsonList(const std::string& json);

    void Fields(auto& field)
    {
        field("id", Id), field("default_timeout_ms", DefaultTimeoutMs), field("config", Config);
    }

    friend bool operator==(const ClientBidderProfile&, const ClientBidderProfile&) = default;
};

// The app's ids and keys at the ad networks.
struct AdsProfile
{
    PlatformId MaxSdkKey;
    AdUnitId BannerId, InterstitialId, RewardsId, MrecId, NativeInterstitialId;
    PlatformId AmazonAppId, AmazonBannerSlotId, AmazonMrecSlotId, AmazonInterstitialSlotId,
        AmazonRewardedSlotId;
    PlatformId IronsourceAppId, PangleAppId;
    PlatformId IronsourceAmazonBannerSlotId, IronsourceAmazonMrecSlotId, IronsourceAmazonInterstitialSlotId,
        IronsourceAmazonRewardedSlotId;
    PlatformId TradPlusCreativeKey;
    PlatformIds MaxDisabledB2BAdUnitIds;
    std::vector<ClientBidderProfile> ClientBidderProfiles;
    std::vector<std::string> AdPlatforms;

    // Returns a copy with these bidders, without those that have no id.
    AdsProfile SetClientBidderProfiles(std::vector<ClientBidderProfile> profiles) const;

    void Fields(auto& field)
    {
        field("MaxSdkKey", MaxSdkKey), field("BannerId", BannerId), field("InterstitialId", InterstitialId);
        field("RewardsId", RewardsId), field("MrecId", MrecId);
        field("NativeInterstitialId", NativeInterstitialId), field("AmazonAppId", AmazonAppId);
        field("AmazonBannerSlotId", AmazonBannerSlotId), field("AmazonMrecSlotId", AmazonMrecSlotId);
        field("AmazonInterstitialSlotId", AmazonInterstitialSlotId);
        field("AmazonRewardedSlotId", AmazonRewardedSlotId), field("IronsourceAppId", IronsourceAppId);
        field("PangleAppId", PangleAppId);
        field("IronsourceAmazonBannerSlotId", IronsourceAmazonBannerSlotId);
        field("IronsourceAmazonMrecSlotId", IronsourceAmazonMrecSlotId);
        field("IronsourceAmazonInterstitialSlotId", IronsourceAmazonInterstitialSlotId);
        field("IronsourceAmazonRewardedSlotId", IronsourceAmazonRewardedSlotId);
        field("TradPlusCreativeKey", TradPlusCreativeKey);
        field("MaxDisabledB2BAdUnitIds", MaxDisabledB2BAdUnitIds);
        field("ClientBidderProfiles", ClientBidderProfiles), field("AdPlatforms", AdPlatforms);
    }

    friend bool operator==(const AdsProfile&, const AdsProfile&) = default;
};

} // namespace sdk
