#pragma once

#include "sdk/core/ads/AdPlacement.h"
#include "sdk/core/ads/AdsKeeper.h"
#include "sdk/core/start/AdsProfile.h"
#include <map>

namespace sdk
{

// Starts what shows advertisements, once somebody plays and there is a network, and tries again until that
// has worked. `AdsManagerDelegate` is this, too.
class AdsManager : public engine::Service
{
public:
    static AdsManager& Instance() { return engine::The<AdsManager>(); }

    void Prepare(std::shared_ptr<KivoAdsSdk> sdk); // null: then nothing here ever happens
    engine::Task Initialize();                     // ends when advertisements can come, or never will

    engine::Value<bool>& ObservableInitialized() { return _initialized; }
    bool IsInitialized() const { return _initialized.Get(); }
    engine::Later<bool> WaitAdsAvailable(float seconds); // real time; false at once when none will ever come

    // Null: there is none. Each has a keeper, which begins when it is told to preload, or when the ad was
    // wanted and could not be shown.
    engine::Later<std::shared_ptr<Ads>> GetAds(AdType type);
    bool IsLoaded(AdType type) const;
    engine::Later<bool> Preload(AdType type);

    const AdPlacement& Placement(AdType type) const; // as it was configured last

    // By the rules for pauses, which only who asks for them has to keep: AdsController::ShowInterstitialAd.
    AdCause CanShowInterstitial(AdType type, const std::string& scene) const;

    const AdsProfile& GetCurrentAdsProfile() const { return _profile; }
    void InjectClientBidderProfiles(std::vector<ClientBidderProfile> profiles, const std::string& source);

    // A command for what shows them: "setMockAdsConfig", "TrackEvent", "openDebugger". Throws.
    engine::Later<KivoValue> Invoke(std::string method, KivoValue arguments = {});

private:
    void RefreshAdsConfig();
    engine::Task WaitForUser();
    engine::Task WaitForNetwork();
    engine::Later<bool> InitSdk();
    void ReportLastStart();

    std::shared_ptr<KivoAdsSdk> _sdk;
    engine::Value<bool> _initialized;
    AdsProfile _profile;
    std::map<AdType, AdPlacement> _placements;
    std::map<AdType, std::unique_ptr<AdsKeeper>> _keepers;
    double _lastHiddenAt = -600; // of one that filled the screen, on the real clock
};

} // namespace sdk
