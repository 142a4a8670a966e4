#include "sdk/core/ads/AdsManager.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "sdk/core/ads/AdReports.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include "sdk/core/device/NetworkUtils.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/AppProperty.h"

namespace sdk
{

using engine::Future;
using engine::RealSeconds;
using engine::Task;

static constexpr auto Tag = "Ads";

// How long the initialization took, in ms.
static const PropertyKey InitToAvailableKey = PropertyKey::General("ads_init_to_available", "ads_audit");

// Logs an initialization step. `since`: its start, in Clock::Real() seconds.
static void Report(const char* step, const char* detail = nullptr, std::optional<double> since = {})
{
    KivoMap parameters{{"item_category", step}};
    if (detail)
        parameters.Set("item_name", detail);
    parameters.Set("latency", KivoSdk::ElapsedSinceSdkInitInMillis());
    if (since)
        parameters.Set("duration", (long long)((engine::Clock::Real() - *since) * 1000));
    KivoAnalytics::Instance().LogEvent("kivosdk_ads", parameters);
}

void AdsManager::Prepare(std::shared_ptr<KivoAdsSdk> sdk)
{
    _sdk = std::move(sdk);
    const AdsProfile& profile = KivoSdk::Spec().AdsProfile;
    _profile = profile.SetClientBidderProfiles(profile.ClientBidderProfiles); // drops invalid bidders
    if (_sdk)
        Report("prepare");
}

// ---------------------------------------------------------------- initialization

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
    ReportLastInitTime();
    RemoteConfigManager::Instance().ObserveConfigGetter().Connect(this, &AdsManager::RefreshAdsConfig);
    if (!_sdk)
        co_return;
    co_await WaitForUser();
    co_await WaitForNetwork();
    const double begin = engine::Clock::Real();
    while (!co_await InitSdk())
    {
        if (!_sdk)
            co_return _initialized.Set(false); // wakes the tasks in WaitAdsAvailable
        Log::W("Ads Initialize error! retry", Tag);
        Report("re_init", "retry", begin);
        co_await RealSeconds(15);
    }
    AppProperty::Set(InitToAvailableKey, (long long)((engine::Clock::Real() - begin) * 1000));
    _initialized.SetIfDifferent(true);
    Report("available", nullptr, begin);

    const bool withInterstitial = KivoSdk::Deployment().ShouldPreloadInterstitialByChecker &&
                                  RulesFor(AdType::Interstitial).CanPreload();
    const bool hasRewarded = co_await Preload(AdType::Rewarded);
    const bool hasInterstitial = withInterstitial && co_await Preload(AdType::Interstitial);
    Report("check_and_preload", hasRewarded ? hasInterstitial ? "11" : "10" : hasInterstitial ? "01" : "00");
    if (KivoSdk::Deployment().ShouldPreloadNativeInterstitialByChecker &&
        RulesFor(AdType::Native).CanPreload())
        co_await Preload(AdType::Native);
}

Future<bool> AdsManager::InitSdk()
{
    try
    {
        const bool isReady = co_await _sdk->InitSdk(*AccountDataStore::Instance().User.Get());
        Log::I(engine::Format("MAX sdk initialize result: {0}", isReady), Tag);
        co_return isReady;
    }
    catch (const AdsNotInstalledException& error)
    {
        Log::I("Ads are disabled, as there is no ads SDK:", Tag, &error);
        _sdk = nullptr;
    }
    catch (const std::exception& error)
    {
        Log::W("Ads initialization error:", Tag, &error);
        KivoAnalytics::Instance().LogException(error);
    }
    co_return false;
}

// Logs how long the last successful initialization took, which an earlier run has stored.
void AdsManager::ReportLastInitTime()
{
    if (!AppProperty::Has(InitToAvailableKey))
        return;
    KivoAnalytics::Instance().LogEvent("kivosdk_ads", {{"item_category", "ads_audit"},
                                                       {"ai_ad", AppProperty::Get(InitToAvailableKey, 0LL)}});
    AppProperty::Remove(InitToAvailableKey);
}

Future<bool> AdsManager::WaitAdsAvailable(float seconds)
{
    const double end = engine::Clock::Real() + seconds;
    while (_sdk && !IsInitialized() && engine::Clock::Real() < end)
        co_await engine::Any(_initialized, RealSeconds(float(end - engine::Clock::Real())));
    if (_sdk && !IsInitialized())
        Log::W(engine::Format("CheckAndWaitAdsServiceAvailable timeout after {0} seconds", seconds), Tag);
    co_return IsInitialized();
}

// ---------------------------------------------------------------- ads

Future<std::shared_ptr<Ads>> AdsManager::GetAds(AdType type)
{
    std::shared_ptr<Ads> ads;
    try
    {
        if (_sdk)
            ads = co_await _sdk->GetAds(type);
    }
    catch (const std::exception& error)
    {
        Log::W("Getting an ad failed:", Tag, &error);
        KivoAnalytics::Instance().LogException(error);
    }
    if (ads && !_keepers.contains(type))
    {
        _keepers[type] = std::make_unique<AdsKeeper>(ads);
        AdReports::Observe(*ads);
        if (type != AdType::Banner)
            ads->hidden.Connect(this, [this] { _lastHiddenAt = engine::Clock::Real(); });
    }
    co_return ads;
}

Future<bool> AdsManager::Preload(AdType type)
{
    const bool isAvailable = bool(co_await GetAds(type));
    if (isAvailable)
        _keepers.at(type)->Preload();
    co_return isAvailable;
}

bool AdsManager::IsLoaded(AdType type) const
{
    auto keeper = _keepers.find(type);
    return keeper != _keepers.end() && keeper->second->IsLoaded();
}

Future<KivoValue> AdsManager::Invoke(std::string method, KivoValue arguments)
{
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
    static const InterstitialRules none, always{.free_s = 0, .ignore_scene_check = true};
    if (type == AdType::Rewarded)
        return always;
    auto found = _rules.find(type);
    return found == _rules.end() ? none : found->second;
}

AdCause AdsManager::CanShowInterstitial(AdType type, const std::string& scene) const
{
    const bool isNative = type == AdType::Native;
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
    _profile = _profile.SetClientBidderProfiles(std::move(profiles));
}

} // namespace sdk
