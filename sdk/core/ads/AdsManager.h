#pragma once

#include "sdk/core/ads/AdsKeeper.h"
#include "sdk/core/ads/InterstitialRules.h"
#include "sdk/core/start/AdsProfile.h"
#include <map>

namespace sdk
{

// How an ad gets on the screen, from the game down to the native side:
//     sdk/core/ads/      AdsController: called by the game; checks, shows the ad, reports the result
//                        AdsManager: starts the ads SDK and has the Ads of each type
//                        AdsKeeper: keeps one Ads loaded
//                        KivoAdsSdk, Ads: interfaces of an ads SDK and of one of its ads
//     sdk/ads/runtime/   KivoStrataAds, StrataAdsUnit: implement these interfaces
//     sdk/ads/bridge/    StrataAdsService, StrataAdsEngine: send the requests over KivoChannel
//     phone/             TestAds: responds with test ads
// The ad's events come back the same way. To use another ads SDK, either handle "ads.invoke" with it on the
// native side, as phone/RegisterServices.cpp does with TestAds, or implement KivoAdsSdk and return that from
// IAdsSpecDelegate::BuildAdsSdk.
//
// The platform must pause the game while a full-screen ad is on screen, with engine::ThisDevice().paused:
// otherwise the SDK takes the ad for closed after 10 seconds. Frames should go on meanwhile: they handle the
// ad's events, such as the reward.

// Starts the ads SDK once a user is signed in and the network is up; retries until it succeeds. Preloads the
// ads and holds their remote config rules.
class AdsManager : public engine::Service
{
public:
    static AdsManager& Instance() { return engine::The<AdsManager>(); }

    void Prepare(std::shared_ptr<KivoAdsSdk> sdk); // nullptr disables ads for this run
    engine::Task Initialize();                     // completes when ads are preloading or disabled

    engine::Value<bool>& ObservableInitialized() { return _initialized; }
    bool IsInitialized() const { return _initialized.Get(); }
    engine::Future<bool> WaitAdsAvailable(float seconds); // real time; false at once if ads are disabled
    long long ElapsedSincePrepareInMillis() const;
    long long ElapsedSinceInitInMillis() const; // since the latest attempt to start the ads SDK

    // nullptr: this type is not available, or the ads SDK hasn't started yet. An AdsKeeper keeps the ad
    // loaded, starting with the first Preload or the first failed attempt to show it. `unitId` names another ad
    // unit than the one in AdsProfile, which AdsController uses; the app shows that ad itself.
    engine::Future<std::shared_ptr<Ads>> GetAds(AdType type, std::string unitId = "");
    bool IsLoaded(AdType type) const;
    engine::Future<bool> Preload(AdType type, std::string unitId = "");

    const InterstitialRules& RulesFor(AdType type) const; // rules from the latest remote config

    // TooFrequent until the minimum interval since the last full-screen ad is over, unless the app's
    // IAdsSpecDelegate decides. NotImpl: the app has no native ad unit. Enforced only by
    // AdsController::ShowInterstitialAd.
    AdCause CanShowInterstitial(AdType type, const std::string& scene) const;

    bool isPresenting = false; // an AdsController shows a full-screen ad; only one at a time

    const AdsProfile& GetCurrentAdsProfile() const { return _profile; }
    const std::string& UsualUnitId(AdType type) const; // in that profile
    void InjectClientBidderProfiles(std::vector<ClientBidderProfile> profiles, const std::string& source);

    // Sends a command to the ads SDK: "setMockAdsConfig", "TrackEvent", "openDebugger". Throws if it fails.
    engine::Future<KivoValue> Invoke(std::string method, KivoValue arguments = {});

private:
    void Disable();
    void RefreshAdsConfig();
    engine::Future<bool> IsAllowedByApp();
    engine::Task WaitForUser();
    engine::Task WaitForNetwork();
    engine::Future<bool> InitSdk();
    engine::Task PreloadFirstAds();

    std::shared_ptr<KivoAdsSdk> _sdk;    // nullptr before Prepare and if ads are disabled
    bool _isDisabled = false;            // for this run
    double _preparedAt = 0, _initAt = 0; // in Clock::Real() seconds
    engine::Value<bool> _initialized;
    AdsProfile _profile;
    std::map<AdType, InterstitialRules> _rules;
    std::map<std::pair<AdType, std::string>, std::unique_ptr<AdsKeeper>> _keepers; // by type and ad unit
    double _lastHiddenAt = -600; // when the last full-screen ad closed, in Clock::Real() seconds
};

} // namespace sdk
