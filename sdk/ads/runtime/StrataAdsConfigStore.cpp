/*
 * Finds the JSON config that an ad is created from, and the ad platforms to initialize.
 * RequestAdEngineConfig gets a path from the remote config through RequestPath, downloads that
 * file from the CDN and keeps its text in _files by path. RequestPath also records the profile ID,
 * which therefore stays empty until a remote profile has been read. DefaultConfig needs neither
 * network nor instance and builds its config from the app's ads profile.
 */
#include "sdk/ads/runtime/StrataAdsConfigStore.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/web/LocalFileUtils.h"

namespace sdk
{

using engine::Future;
using engine::RealSeconds;
using StrataAds::AdPlatformType;

static constexpr auto Tag = "StrataAdsConfigStore";

// ---------------------------------------------------------------- config of an ad

static const char* PathKeyOf(StrataAds::AdType adType)
{
    using enum StrataAds::AdType;
    // Only the first two formats are tested; anything else gets the rewarded key. KivoStrataAds
    // doesn't request a remote config for native interstitials.
    return adType == Banner         ? "bannerConfigPath"
           : adType == Interstitial ? "interstitialConfigPath"
                                    : "rewardedConfigPath";
}

Future<std::string> StrataAdsConfigStore::RequestPath(StrataAds::AdType adType)
{
    RemoteConfigManager& remote = RemoteConfigManager::Instance();
    auto isFetched = [&] { return remote.ObserveConfigGetter().Get().IsFetched; };
    constexpr int TimeoutSeconds = 15;
    const double end = engine::Clock::Real() + TimeoutSeconds;
    // The getter can wake this up before the fetch is done, so the state is checked again and only
    // the remaining time is waited for. After a wake-up at 4 seconds, the next wait lasts at most
    // 11. If the config is already there, nothing is waited for.
    while (!isFetched() && engine::Clock::Real() < end)
        co_await engine::Any(remote.ObserveConfigGetter(), RealSeconds(float(end - engine::Clock::Real())));
    if (!isFetched())
    {
        Log::W(engine::Format("[Fetch] Remote config fetch timed out after {0} seconds", TimeoutSeconds),
               Tag);
        throw std::runtime_error("Ad engine profile not loaded or failed to load");
    }

    const std::string json = remote.GetString("strata_ads_engine_profiles", "");
    Log::D("[Fetch] Received ad engine profile from remote config: " + json, Tag);
    KivoValue profile;
    if (auto read = engine::FromJson(json, profile); !read && !json.empty())
    {
        Log::E("[TryApplyConfig] Failed to parse ad engine profile: " + read.error, Tag);
        throw std::runtime_error("Ad engine profile not loaded or failed to load");
    }
    // Stored before the path is checked, so the profile ID is updated even if this format has no
    // path and the request fails.
    _profileId = engine::Trim(profile["profile_id"].ToText());
    const std::string path = engine::Trim(profile[PathKeyOf(adType)].ToText());
    if (path.empty())
        throw std::runtime_error(engine::Format("Remote {0} config path is empty.", adType));
    co_return path;
}

Future<std::string> StrataAdsConfigStore::Download(std::string path)
{
    // Leading slashes are removed so that exactly one follows the prefix: "//ads/a.json" gives
    // prefix + "/ads/a.json". The min covers a path of slashes only, where find_first_not_of
    // returns npos and substr would throw.
    const std::string url = KivoSdk::Details().DefaultCdnPrefix + "/" +
                            path.substr(std::min(path.find_first_not_of('/'), path.size()));
    for (int attempt = 1;; ++attempt)
    {
        std::string problem;
        try
        {
            std::string text = co_await LocalFileUtils::DownloadString(url);
            // A blank file counts as a failed attempt and is retried. This also means that an
            // empty entry in _files can stand for "not downloaded yet".
            if (engine::Trim(text).empty())
                throw std::runtime_error("the file is empty");
            Log::D("[DownloadWithRetry] Successfully downloaded config: " +
                       engine::Truncate(RedactSecrets(text), 500),
                   Tag);
            co_return text;
        }
        catch (const std::exception& error)
        {
            // Only the text is kept here, because the pause before the next attempt is a co_await,
            // which a catch block can't contain.
            problem = error.what();
        }
        Log::W(
            engine::Format("Config download failed: {0}, attempt: {1}/3, error: {2}", path, attempt, problem),
            Tag);
        // Three attempts with a pause of half a second between them, so the pauses add at most one
        // second. The third failure throws without waiting.
        if (attempt == 3)
            throw std::runtime_error("Ad engine config not loaded or failed to load");
        co_await RealSeconds(0.5f);
    }
}

Future<std::string> StrataAdsConfigStore::RequestAdEngineConfig(StrataAds::AdType adType)
{
    if (_isMock)
        co_return StrataAdsConfigJson(AdPlatformType::MOCK, "mock_banner_id", "mock_amazon_banner_slot_id",
                                      "mock_banner");
    const std::string path = co_await RequestPath(adType);
    // The reference survives the wait, since inserting other paths into a std::map doesn't move
    // its elements. If the download throws, the entry stays empty and the next request tries
    // again.
    std::string& file = _files[path];
    if (file.empty())
        file = co_await Download(path);
    co_return file;
}

std::string StrataAdsConfigStore::DefaultConfig(StrataAds::AdType adType, const std::string& unitId)
{
    using enum StrataAds::AdType;
    const AdsProfile& profile = AdsManager::Instance().GetCurrentAdsProfile();
    const auto& [unit, slot] =
        adType == Banner         ? std::tie(profile.BannerId, profile.AmazonBannerSlotId)
        : adType == Interstitial ? std::tie(profile.InterstitialId, profile.AmazonInterstitialSlotId)
        : adType == Rewarded     ? std::tie(profile.RewardsId, profile.AmazonRewardedSlotId)
                                 : std::tie(profile.NativeInterstitialId, profile.AmazonInterstitialSlotId);
    // The Amazon slot is used only if the app has both an Amazon app ID and a slot for this
    // format. Native interstitials share the slot of interstitials.
    const bool hasSlot = !profile.AmazonAppId.Id().empty() && !slot.Id().empty();
    // A given unitId replaces only the ad unit; the slot remains the app's.
    return StrataAdsConfigJson(AdPlatformType::MAX, unitId.empty() ? unit.Id() : unitId,
                               hasSlot ? std::optional(slot.Id()) : std::nullopt);
}

// ---------------------------------------------------------------- ad platforms

static std::vector<AdPlatformType> ParsePlatforms(const std::vector<std::string>& names)
{
    std::vector<AdPlatformType> platforms;
    // Names that are numbers, such as "3", are refused too. The order is kept, and so are
    // duplicates.
    for (const std::string& name : names)
        if (auto platform = StrataAds::ParseAdPlatform(name); // the config may name Facebook only as "FB"
            platform && platform != AdPlatformType::FACEBOOK && !engine::ParseNumber<int>(name))
            platforms.push_back(*platform);
        else
            Log::W("Unknown ad platform '" + name + "', ignore it.", Tag);
    return platforms;
}

std::vector<AdPlatformType> StrataAdsConfigStore::ConfigPlatforms() const
{
    if (_isMock)
        return {AdPlatformType::MOCK};
    KivoValue parameters;
    const std::string json = RemoteConfigManager::Instance().GetString("strata_ads_init_parameters", "");
    if (auto read = engine::FromJson(json, parameters); !read && !json.empty())
        Log::E("Failed to deserialize StrataAdsRemoteInitProfile: " + read.error, Tag);
    std::vector<std::string> names;
    for (const KivoValue& name : parameters["ad_platforms"].Items())
        names.push_back(name.ToText());
    // The app's own list counts only if the remote parameters are null. Parameters without usable
    // platforms, such as {"ad_platforms": ["3"]}, don't lead back to it but to the three defaults
    // below, which also apply if the app's list has no valid name.
    const std::vector<AdPlatformType> platforms = ParsePlatforms(
        parameters.IsNull() ? AdsManager::Instance().GetCurrentAdsProfile().AdPlatforms : names);
    return platforms.empty() ? std::vector{AdPlatformType::MAX, AdPlatformType::ULP, AdPlatformType::ADMOB}
                             : platforms;
}

} // namespace sdk
