/*
 * Connects the app's ads interface to StrataAdsService: it initializes the native ads SDK, creates
 * ad units and translates commands into native requests. InitSdk has to come first, since it
 * creates the config store that remote configs, the profile and the profile ID of impressions come
 * from. GetAds then goes through CreateAds and CreateEngine, and keeps the resulting futures in
 * _ads, so that callers share one instance per type and ad unit. Failures while an ad is created
 * end as nullptr, and commands with invalid arguments as a null value, rather than as exceptions.
 */
#include "sdk/ads/runtime/KivoStrataAds.h"

#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "sdk/ads/runtime/StrataAdsRelayEventBundleFactory.h"
#include "sdk/core/ads/AdImpressionController.h"
#include "sdk/core/ads/AdsManager.h"
#include "sdk/core/ads/AdsSegments.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/start/LaunchArgsService.h"
#include "sdk/core/storage/KivoSettings.h"

namespace sdk
{

using engine::Format;
using engine::Future;
using StrataAds::StrataAdsService;

static constexpr auto Tag = "KivoStrataAds";

KivoStrataAds::KivoStrataAds()
{
    StrataAdsService& service = StrataAdsService::Instance();
    // Other ad events are ignored here. Revenue can be reported before InitSdk has created
    // _configs; the impression then has an empty profile ID.
    service.adEventReceived.Connect(this, [this](const StrataAds::RelayEvent& event) {
        if (event.Type == StrataAds::RelayEvent::Kind::AdRevenuePaid)
            AdImpressionController::OnAdsImpression(StrataAdsRelayEventBundleFactory::BuildRevenuePaidBundle(
                event.Ad, _configs ? _configs->ProfileId() : ""));
    });
    service.analyticsEventReceived.Connect(this, [](const std::string& name, const KivoMap& parameters) {
        KivoAnalytics::Instance().LogKivoEvent(name, parameters);
    });
}

// ---------------------------------------------------------------- initialization

// The client bidders are in the remote config, under one of two keys.
void KivoStrataAds::InjectClientBidders()
{
    const RemoteConfigManager& remote = RemoteConfigManager::Instance();
    KivoValue parameters;
    const std::string text = remote.GetString("strata_ads_init_parameters", "");
    // An empty text only means that the key isn't set, so it isn't worth a warning.
    if (auto read = engine::FromJson(text, parameters); !read && !text.empty())
        Log::W("ResolveClientBidderProfilesFromRemoteConfig parse failed: " + read.error, Tag);
    // The order is the priority: the first source with at least one profile wins, and the lists
    // aren't merged. If both are empty, nothing is injected and the current profiles stay.
    for (const auto& [source, json] :
         {std::pair<std::string, std::string>("strata_ads_client_bidder_profiles",
                                              remote.GetString("strata_ads_client_bidder_profiles", "")),
          {"strata_ads_init_parameters", engine::ToJson(parameters["client_bidder_profiles"])}})
        if (auto profiles = ClientBidderProfile::FromJsonList(json); !profiles.empty())
            return AdsManager::Instance().InjectClientBidderProfiles(profiles, "remote_config:" + source);
}

// Returns a copy without what the native side doesn't support: bools, nulls, blank names and anything more
// than ten levels below a member. Null if the value itself isn't supported.
static KivoValue WithoutUnsupportedValues(const KivoValue& value, int depth = 0)
{
    // The value passed in has depth 0 and its members depth 1, so ten levels below a member is
    // depth 11. A value at depth 12 becomes null, and its container then leaves it out.
    if (depth > 11 || value.If<bool>())
        return {};
    if (const KivoMap* map = value.If<KivoMap>())
    {
        KivoMap kept;
        for (const auto& [name, member] : *map)
            if (KivoValue next = WithoutUnsupportedValues(member, depth + 1);
                !next.IsNull() && !engine::Trim(name).empty())
                kept.Set(name, next);
        return kept;
    }
    if (!value.If<KivoList>())
        return value;
    // Dropped items leave no gap, so later ones move up: [1, true, 2] becomes [1, 2]. A container
    // that loses all its content stays, as an empty one.
    KivoList kept;
    for (const KivoValue& item : value.Items())
        if (KivoValue next = WithoutUnsupportedValues(item, depth + 1); !next.IsNull())
            kept.push_back(next);
    return kept;
}

// Turns an empty ID into nullopt, so that the profile shows the platform as not configured instead
// of carrying an empty text.
static std::optional<std::string> OptionalId(const PlatformId& id)
{
    return id.Id().empty() ? std::nullopt : std::optional(id.Id());
}

// Segments improve the choice of ads, but aren't required: an error is only logged.
static std::vector<std::pair<int, std::vector<int>>> TryCreateSegments()
{
    try
    {
        return CreateSegments();
    }
    catch (const std::exception& error)
    {
        Log::W("CreateSegmentCollection failed:", Tag, &error);
        return {};
    }
}

// Needs _configs, so InitSdk creates the store before it calls this. The platforms come from that
// store, the IDs and bidders from the app's current ads profile.
StrataAds::StrataAdsProfile KivoStrataAds::ProfileFor(const KivoUser& user) const
{
    const AdsProfile& app = AdsManager::Instance().GetCurrentAdsProfile();
    StrataAds::StrataAdsProfile profile{
        .AdPlatforms = _configs->ConfigPlatforms(),
        .MaxSdkKey = app.MaxSdkKey.Id(),
        .IronSourceSdkKey = OptionalId(app.IronsourceAppId),
        .PangleAppId = OptionalId(app.PangleAppId),
        .AmazonAppId = OptionalId(app.AmazonAppId),
        .PubmaticStoreUrl = KivoSdk::Details().AndroidGooglePlayUrl,
        .Uid2Token = user.Uid2Identity.empty() ? std::nullopt : std::optional(user.Uid2Identity),
        .UserId = user.Uid,
        .TpCreativeKey = app.TradPlusCreativeKey.Id(),
        .DebugMode = KivoSettings::Instance().DebugMode.Get(),
        .Segments = TryCreateSegments(),
        .MaxDisableB2BAdUnitIds = app.MaxDisabledB2BAdUnitIds.Android};
    for (const ClientBidderProfile& bidder : app.ClientBidderProfiles)
        profile.ClientBidderProfiles.emplace_back(
            KivoMap{{"id", bidder.Id},
                    {"default_timeout_ms", bidder.DefaultTimeoutMs},
                    {"config", WithoutUnsupportedValues(bidder.Config)}});
    return profile;
}

Future<bool> KivoStrataAds::InitSdk(KivoUser user)
{
    // Later calls replace _configs but must not connect the handler a second time.
    if (!_configs) // first call
        RemoteConfigManager::Instance().ObserveConfigGetter().Connect(this,
                                                                      &KivoStrataAds::InjectClientBidders);
    _mock.enable_mock = LaunchArgsService::AreMockAdsEnabled();
    if (_mock.enable_mock)
        Log::W("Use StrataAds config mock providers because kivo_enable_mock=true in debug mode.", Tag);
    // The store's mock mode is fixed when it is constructed, so each InitSdk makes a new one,
    // after enable_mock has been read from the launch arguments. Ad units created earlier keep the
    // store that they were given.
    _configs = std::make_shared<StrataAdsConfigStore>(_mock.enable_mock);
    StrataAdsService& service = StrataAdsService::Instance();
    co_await service.Invoke("setMockAdsConfig", {{"configJson", engine::ToJson(_mock)}});
    co_return co_await service.Initialize(ProfileFor(user));
}

// ---------------------------------------------------------------- ads

static StrataAds::AdType FormatOf(AdType type)
{
    using enum StrataAds::AdType;
    // The last case is meant for Native. CreateAds turns Mrec and Unknown away before it asks for
    // a format, so they don't end up there.
    return type == AdType::Banner         ? Banner
           : type == AdType::Interstitial ? Interstitial
           : type == AdType::Rewarded     ? Rewarded
                                          : NativeInterstitial;
}

static std::string FailureWithRemoteConfig(StrataAds::AdType format)
{
    using enum StrataAds::AdType;
    // Has no text for native interstitials, because CreateEngine returns before its try block for
    // them.
    return format == Banner         ? "使用远程配置创建Banner广告失败,自动回滚到默认配置: "
           : format == Interstitial ? "使用远程配置创建插屏广告失败,自动回滚到默认配置: "
                                    : "使用远程配置创建激励广告失败，自动回滚到默认配置: ";
}

static std::string FailureWithDefaultConfig(StrataAds::AdType format)
{
    using enum StrataAds::AdType;
    return format == Banner         ? "使用默认配置创建Banner广告失败: "
           : format == Interstitial ? "使用默认配置创建插屏广告失败: "
           : format == Rewarded     ? "使用默认配置创建激励广告失败: "
                                    : "使用默认配置创建 NativeInterstitial 广告失败: ";
}

Future<std::shared_ptr<Ads>> KivoStrataAds::GetAds(AdType type, std::string unitId)
{
    const std::pair key(type, unitId);
    auto ads = _ads.find(key);
    // An entry that is still running is shared, so simultaneous calls for one ad unit create a
    // single instance. An entry that finished without an ad is replaced, which is what makes a
    // later call try again.
    if (ads == _ads.end() || (!ads->second.Running() && !ads->second.Result().value_or(nullptr)))
        ads = _ads.insert_or_assign(key, CreateAds(type, unitId)).first;
    // The copy is needed because the map can change during the wait: disposing the ad erases its
    // entry, and a reference into the map would then dangle.
    Future<std::shared_ptr<Ads>> pending = ads->second;
    co_return co_await pending;
}

// Tries the config that the remote config names, then the app's built-in config. Native interstitials and ad
// units that the app names itself have only the latter.
Future<std::shared_ptr<StrataAds::StrataAdsEngine>> KivoStrataAds::CreateEngine(StrataAds::AdType format,
                                                                                std::string unitId)
{
    StrataAdsService& service = StrataAdsService::Instance();
    const std::string defaultConfig = StrataAdsConfigStore::DefaultConfig(format, unitId);
    // With mock ads, a named ad unit doesn't take this shortcut. It goes on to the store, which
    // answers with the mock config, whereas the default config would request the real unit.
    if (format == StrataAds::AdType::NativeInterstitial || (!unitId.empty() && !_mock.enable_mock))
        co_return co_await service.CreateAd(format, defaultConfig);
    try
    {
        // Thrown inside the try block on purpose: without a store, the error is logged and the
        // default config is used like after any other failure.
        if (!_configs)
            throw std::runtime_error("InitSdk was never called");
        const std::string config = co_await _configs->RequestAdEngineConfig(format);
        co_return co_await service.CreateAd(format, config);
    }
    catch (const std::exception& error)
    {
        Log::E(FailureWithRemoteConfig(format) + error.what(), Tag);
    }
    // Stands after the handler because C++ doesn't allow co_await inside a catch block. An
    // exception from this second attempt isn't caught here but in CreateAds.
    co_return co_await service.CreateAd(format, defaultConfig);
}

Future<std::shared_ptr<Ads>> KivoStrataAds::CreateAds(AdType type, std::string unitId)
{
    if (type == AdType::Mrec || type == AdType::Unknown)
        co_return nullptr;
    // Interstitial and rewarded ads go on even without an ad unit, since the remote config can
    // still provide one. Native ads need it because they use only the default config, and banners
    // need it unless mock ads are enabled.
    const bool hasUnit = !unitId.empty() || !AdsManager::Instance().UsualUnitId(type).empty();
    if (type == AdType::Native && !hasUnit)
    {
        Log::I("NativeInterstitialId is empty, skip creating NativeInterstitial engine.", Tag);
        co_return nullptr;
    }
    if (type == AdType::Banner && !hasUnit && !_mock.enable_mock)
    {
        Log::E("[Ads] BannerId is Null, no banner initialized!!", Tag);
        co_return nullptr;
    }
    try
    {
        auto engine = co_await CreateEngine(FormatOf(type), unitId);
        auto ads = std::make_shared<StrataAdsUnit>(type, engine, _configs);
        // Forgets a disposed ad, so that the next GetAds for the same type and ad unit creates a
        // new one instead of returning the dead instance.
        ads->disposed.Connect(this, [this, type, unitId] { _ads.erase({type, unitId}); });
        co_return ads;
    }
    catch (const std::exception& error)
    {
        Log::E(FailureWithDefaultConfig(FormatOf(type)) + error.what(), Tag);
        // A failed native ad is logged but not reported to analytics as an exception.
        if (type != AdType::Native)
            KivoAnalytics::Instance().LogException(error);
    }
    co_return nullptr;
}

// ---------------------------------------------------------------- commands

static KivoValue RejectCommand(const std::string& reason)
{
    Log::E(reason, Tag);
    return {};
}

Future<KivoValue> KivoStrataAds::SetMockAdsConfig(std::string method, KivoValue changes)
{
    const KivoMap* values = changes.If<KivoMap>();
    if (!values || values->Count() == 0)
        co_return RejectCommand("Invalid argument for " + method + ".");
    const bool isMock = _mock.enable_mock;
    // Reads the changes over the current settings, then restores enable_mock, which only InitSdk
    // may decide. With mocks off, {"enable_mock": true, "reward_revenue": 0.5} changes the revenue
    // to 0.5 and leaves mocks off. The native side gets the complete settings, not just the
    // changes.
    engine::FromJson(engine::ToJson(changes), _mock);
    _mock.enable_mock = isMock;
    const std::string json = engine::ToJson(_mock);
    Log::D(Format("Apply mock ads config, method={0}, payload={1}", method, json), Tag);
    co_return co_await StrataAdsService::Instance().Invoke("setMockAdsConfig", {{"configJson", json}});
}

Future<KivoValue> KivoStrataAds::Invoke(std::string method, KivoValue arguments)
{
    if (method == "setMockAdsConfig" || method == "setMockAdsRevenue")
        co_return co_await SetMockAdsConfig(method, std::move(arguments));
    // Only the methods handled below pass arguments on. Any other method is sent under its own
    // name with an empty map, whatever the caller supplied.
    KivoMap args;
    if (method == "TrackEvent")
    {
        method = "axonTrackEvent";
        const std::string name = engine::Trim(arguments["name"].ToText());
        if (name.empty())
            co_return RejectCommand("Invalid argument for TrackEvent.");
        args.Set("name", name);
        // The native request takes the parameters as JSON text under another name, so {"name":
        // "level_end", "params": {}} is sent with paramsJson "{}".
        if (!arguments["params"].IsNull())
            args.Set("paramsJson", engine::ToJson(arguments["params"]));
    }
    else if (method == "openDebugger")
        args.Set(
            "platform",
            engine::ToText(
                StrataAds::ParseAdPlatform(arguments.ToText()).value_or(StrataAds::AdPlatformType::MAX)));
    else if (method == "updateUid2Token")
        args.Set("token", arguments.ToText());
    else if (method == "updateOrientation")
    {
        if (!arguments.If<std::int64_t>())
            co_return RejectCommand("Invalid argument for UpdateOrientation: expected int.");
        args.Set("orientation", arguments); // 0: portrait, 1: landscape
    }
    co_return co_await StrataAdsService::Instance().Invoke(method, args);
}

} // namespace sdk
