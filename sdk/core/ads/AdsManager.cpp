/*
 * Starts the ads SDK and hands out its ads. Prepare must run first, as it sets `_sdk` or disables
 * ads; Initialize then waits in turn for the app's permission, a user and the network, and repeats
 * InitSdk until it succeeds or ads are disabled. `_initialized` wakes those who wait in
 * WaitAdsAvailable, and `_isDisabled` tells them to give up. GetAds creates one AdsKeeper per type
 * and ad unit, which Preload sets to work. Unless the app decides, CanShowInterstitial compares
 * the time since the last full-screen ad closed with the remote config rules.
 */
#include "sdk/core/ads/AdsManager.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "sdk/core/ads/AdReports.h"
#include "sdk/core/ads/AdsAudit.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"

namespace sdk
{

using engine::Future;
using engine::RealSeconds;
using engine::Task;

static constexpr auto Tag = "Ads";

// Logs an initialization step. `latency` and `duration` are in ms.
static void Report(const char* step, const char* detail = nullptr, std::optional<long long> duration = {},
                   long long latency = KivoSdk::ElapsedSinceSdkInitInMillis())
{
    KivoMap parameters{{"item_category", step}};
    if (detail)
        parameters.Set("item_name", detail);
    parameters.Set("latency", latency);
    if (duration)
        parameters.Set("duration", *duration);
    KivoAnalytics::Instance().LogEvent("kivosdk_ads", parameters);
}

long long AdsManager::ElapsedSincePrepareInMillis() const
{
    return AdReports::MillisecondsSince(_preparedAt);
}
long long AdsManager::ElapsedSinceInitInMillis() const
{
    return AdReports::MillisecondsSince(_initAt);
}

void AdsManager::Prepare(std::shared_ptr<KivoAdsSdk> sdk)
{
    _preparedAt = engine::Clock::Real();
    _sdk = std::move(sdk);
    if (!_sdk)
        Disable();
    // Set even when ads are disabled, as UsualUnitId reads it whether or not there is an SDK.
    const AdsProfile& profile = KivoSdk::Spec().AdsProfile;
    _profile = profile.SetClientBidderProfiles(profile.ClientBidderProfiles); // drops invalid bidders
    if (_sdk)
        Report("prepare");
}

void AdsManager::Disable()
{
    _sdk = nullptr;
    // Must be set before `_initialized` fires: a woken WaitAdsAvailable checks it to decide
    // whether to go on waiting.
    _isDisabled = true;
    _initialized.Set(false); // wakes the tasks in WaitAdsAvailable
}

// ---------------------------------------------------------------- initialization

Future<bool> AdsManager::IsAllowedByApp()
{
    std::function<Future<bool>()> predict;
    // Only fetches the predictor, which is awaited below, after the delegate call. Without a
    // predictor, or if it throws, ads are allowed.
    KivoSdk::UseDelegate(&IKivoSdkProtocol::AdsSpecDelegate, "DeferredInitPredictor failed",
                         [&](IAdsSpecDelegate& app) { predict = app.DeferredInitPredictor(); });
    try
    {
        co_return !predict || co_await predict();
    }
    catch (const std::exception& error)
    {
        Log::E("deferredInitPredictor error!", Tag, &error);
    }
    co_return true;
}

Task AdsManager::WaitForUser()
{
    auto& user = AccountDataStore::Instance().User;
    if (user.Get())
        co_return;
    Log::W("User is null! wait for user login!", Tag);
    while (!user.Get())
        co_await user;
}

Task AdsManager::WaitForNetwork()
{
    NetworkUtils& network = NetworkUtils::Instance();
    co_await network.RefreshConnectivityStatus();
    if (network.IsNetworkConnected())
    {
        Log::I("Network is Connected! direct initSdk...", Tag);
        co_return Report("prepare_init", "direct");
    }
    while (!network.IsNetworkConnected())
        co_await network.ObservableConnectivityTrack();
    const ConnectivityTrack& track = network.ObservableConnectivityTrack().Get();
    Log::I(engine::Format("AdsManager({0}): Connectivity Changed! track: {1} {2}", IsInitialized(),
                          track.LastPrimaryNetwork(), track.PrimaryNetwork()),
           Tag);
    Report("prepare_init", "connectivity_trigger");
}

Task AdsManager::Initialize()
{
    // Connected even if ads are disabled, so RulesFor follows the remote config in that case too.
    RemoteConfigManager::Instance().ObserveConfigGetter().Connect(this, &AdsManager::RefreshAdsConfig);
    if (!_sdk)
        co_return;
    AdsAudit::ReportLastRun();
    if (!co_await IsAllowedByApp())
    {
        Log::W("deferredInitPredictor return false! skip init ads!", Tag);
        co_return Disable();
    }
    co_await WaitForUser();
    co_await WaitForNetwork();
    while (!co_await InitSdk())
    {
        // InitSdk returns false both for a failure worth a retry and after it has disabled ads;
        // only the second ends here.
        if (_isDisabled)
            co_return;
        Log::W("Ads Initialize error! retry", Tag);
        Report("re_init", "retry", ElapsedSinceInitInMillis(), ElapsedSincePrepareInMillis());
        co_await RealSeconds(15);
    }
    // Each attempt restarts `_initAt`, so this leaves out earlier attempts and pauses: if the
    // first fails after 2 seconds and the second, 15 seconds later, takes 3, the duration is 3000,
    // not 20000.
    const long long duration = ElapsedSinceInitInMillis();
    AdsAudit::SetInitToAvailable(duration);
    // Comes before preloading, so that WaitAdsAvailable doesn't also wait for the first ads.
    _initialized.SetIfDifferent(true);
    Report("available", nullptr, duration);
    co_await PreloadFirstAds();
}

Task AdsManager::PreloadFirstAds()
{
    // Decided before the wait for the rewarded ad, so a remote config that arrives meanwhile
    // changes only the native check below.
    const bool withInterstitial = KivoSdk::Deployment().ShouldPreloadInterstitialByChecker &&
                                  RulesFor(AdType::Interstitial).CanPreload();
    const bool hasRewarded = co_await Preload(AdType::Rewarded);
    const bool hasInterstitial = withInterstitial && co_await Preload(AdType::Interstitial);
    // The first digit is for the rewarded ad, the second for the interstitial: "10" means that
    // only the rewarded one is available. A 1 says that its keeper was told to load it, not that
    // it is loaded.
    Report("check_and_preload", hasRewarded ? hasInterstitial ? "11" : "10" : hasInterstitial ? "01" : "00");
    if (KivoSdk::Deployment().ShouldPreloadNativeInterstitialByChecker &&
        RulesFor(AdType::Native).CanPreload())
        co_await Preload(AdType::Native);
}

Future<bool> AdsManager::InitSdk()
{
    _initAt = engine::Clock::Real();
    try
    {
        const bool isReady = co_await _sdk->InitSdk(*AccountDataStore::Instance().User.Get());
        Log::I(engine::Format("MAX sdk initialize result: {0}", isReady), Tag);
        co_return isReady;
    }
    catch (const AdsNotInstalledException& error)
    {
        // A retry can't help without an SDK, so this ends the attempts for this run, unlike the
        // errors below.
        Log::I("Ads are disabled, as there is no ads SDK:", Tag, &error);
        Disable();
    }
    catch (const std::exception& error)
    {
        Log::W("Ads initialization error:", Tag, &error);
        KivoAnalytics::Instance().LogException(error);
    }
    co_return false;
}

Future<bool> AdsManager::WaitAdsAvailable(float seconds)
{
    // Fixed once, so that a wake-up doesn't extend the wait: after one at 20 of 60 seconds, 40
    // remain.
    const double end = engine::Clock::Real() + seconds;
    while (!_isDisabled && !IsInitialized() && engine::Clock::Real() < end)
        co_await engine::Any(_initialized, RealSeconds(float(end - engine::Clock::Real())));
    if (!_isDisabled && !IsInitialized())
        Log::W(engine::Format("CheckAndWaitAdsServiceAvailable timeout after {0} seconds", seconds), Tag);
    co_return IsInitialized();
}

// ---------------------------------------------------------------- ads

const std::string& AdsManager::UsualUnitId(AdType type) const
{
    const AdUnitId& unit = type == AdType::Native     ? _profile.NativeInterstitialId
                           : type == AdType::Rewarded ? _profile.RewardsId
                           : type == AdType::Banner   ? _profile.BannerId
                                                      : _profile.InterstitialId;
    return unit.Id();
}

// The app may also name its usual ad unit, which has no id here.
static std::pair<AdType, std::string> KeyOf(AdType type, const std::string& unitId)
{
    // Both forms must give one key, or the same ad would get two keepers: if RewardsId is "r1",
    // then "r1" and "" both become {Rewarded, ""}. IsLoaded relies on this as well.
    return {type, unitId == AdsManager::Instance().UsualUnitId(type) ? "" : unitId};
}

Future<std::shared_ptr<Ads>> AdsManager::GetAds(AdType type, std::string unitId)
{
    const auto key = KeyOf(type, unitId);
    std::shared_ptr<Ads> ads;
    try
    {
        if (_sdk)
            ads = co_await _sdk->GetAds(type, key.second);
    }
    catch (const std::exception& error)
    {
        Log::W("Getting an ad failed:", Tag, &error);
        KivoAnalytics::Instance().LogException(error);
    }
    // Checked after the wait, as another call for the same key may have added the keeper
    // meanwhile. Nothing is awaited from here on, so the handlers are connected once per keeper.
    if (ads && !_keepers.contains(key))
    {
        _keepers[key] = std::make_unique<AdsKeeper>(ads);
        ads->disposed.Connect(this, [this, key] { _keepers.erase(key); });
        AdReports::Observe(*ads);
        AdsAudit::Observe(*ads);
        // A rewarded ad counts too, so one that has just closed also delays the next interstitial.
        if (type != AdType::Banner)
            ads->hidden.Connect(this, [this] { _lastHiddenAt = engine::Clock::Real(); });
    }
    co_return ads;
}

Future<bool> AdsManager::Preload(AdType type, std::string unitId)
{
    const bool isAvailable = bool(co_await GetAds(type, unitId));
    if (isAvailable)
        _keepers.at(KeyOf(type, unitId))->Preload();
    co_return isAvailable;
}

bool AdsManager::IsLoaded(AdType type) const
{
    // Looks only for the usual ad unit and creates nothing, so it is false before the first
    // GetAds.
    auto keeper = _keepers.find({type, ""});
    return keeper != _keepers.end() && keeper->second->IsLoaded();
}

Future<KivoValue> AdsManager::Invoke(std::string method, KivoValue arguments)
{
    // Keeps the SDK alive during the call, even if Disable clears `_sdk` meanwhile. Without an
    // SDK, this goes straight to the throw.
    const std::shared_ptr<KivoAdsSdk> sdk = _sdk;
    KivoValue answer;
    if (sdk)
        answer = co_await sdk->Invoke(method, std::move(arguments));
    if (!_sdk) // InitSdk may have released it meanwhile
        throw AdsNotInstalledException(method);
    co_return answer;
}

// ---------------------------------------------------------------- remote config

void AdsManager::RefreshAdsConfig()
{
    const RemoteConfigManager& config = RemoteConfigManager::Instance();
    // Assigned in place: a reference from RulesFor stays valid but shows the new rules afterwards.
    // The reward and banner configs below are only logged.
    for (auto [type, key] : {std::pair(AdType::Interstitial, "iads_config"), {AdType::Native, "nads_config"}})
        _rules[type] = config.GetObject<InterstitialRules>(key);
    Log::I("==== ADS AdsConfig ====", Tag);
    Log::I("  ---> [INTERSTITIAL]: " + engine::ToJson(_rules[AdType::Interstitial]), Tag);
    Log::I("  ---> [NATIVE]: " + engine::ToJson(_rules[AdType::Native]), Tag);
    Log::I("  ---> [REWARD]: " + config.GetString("rads_config", "{}"), Tag);
    Log::I("  ---> [BANNER]: " + config.GetString("bads_config", "{}"), Tag);
    Log::I("=======================", Tag);
}

const InterstitialRules& AdsManager::RulesFor(AdType type) const
{
    // Static, as references to them are returned. Banners get `none`, and so do the other types
    // before their first config.
    static const InterstitialRules none, always{.free_s = 0, .ignore_scene_check = true};
    if (type == AdType::Rewarded)
        return always;
    auto found = _rules.find(type);
    return found == _rules.end() ? none : found->second;
}

AdCause AdsManager::CanShowInterstitial(AdType type, const std::string& scene) const
{
    const bool isNative = type == AdType::Native;
    if (isNative && UsualUnitId(type).empty())
        return AdCause::NotImpl;
    std::optional<AdCause> answer;
    KivoSdk::UseDelegate(
        &IKivoSdkProtocol::AdsSpecDelegate, "CanShowInterstitial failed", [&](IAdsSpecDelegate& app) {
            answer = isNative ? app.CanShowNativeInterstitial(scene) : app.CanShowInterstitial(scene);
        });
    // The app's answer replaces the interval check altogether, so its Success lets an ad follow
    // another at once.
    if (answer)
        return *answer;
    // With a gap of 30 and an ad that closed at 100 seconds, 120 is too early and 130 is allowed.
    // `_lastHiddenAt` is shared by all full-screen types; only the gap depends on `type` and
    // `scene`.
    const int gap = RulesFor(type).GetSceneImpGapInSeconds(scene);
    const double now = engine::Clock::Real();
    Log::I(engine::Format("{0}({1}): now:{2} hiddenAt:{3} impGapInMillis:{4}",
                          isNative ? "CanShowNativeInterstitial" : "CanShowInterstitial", scene,
                          (long long)(now * 1000), (long long)(_lastHiddenAt * 1000), gap * 1000),
           Tag);
    if (now - _lastHiddenAt >= gap)
        return AdCause::Success;
    Log::I(isNative ? "show native ads too frequency" : "show ads too frequency", Tag);
    return AdCause::TooFrequent;
}

void AdsManager::InjectClientBidderProfiles(std::vector<ClientBidderProfile> profiles,
                                            const std::string& source)
{
    Log::I(engine::Format("InjectClientBidderProfiles source:{0}, count:{1}", source, profiles.size()), Tag);
    // Call this after Prepare, which overwrites the profile with the one from the spec. The count
    // logged above still includes bidders that are dropped here.
    _profile = _profile.SetClientBidderProfiles(std::move(profiles));
}

} // namespace sdk
