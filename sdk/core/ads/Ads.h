#pragma once

#include "engine/tasks/Future.h"
#include "engine/tasks/Value.h"
#include "engine/tree/Service.h"
#include "sdk/core/account/AccountDataStore.h"
#include "sdk/core/ads/AdTypes.h"
#include "sdk/core/values/KivoValue.h"
#include <map>
#include <memory>

namespace sdk
{

enum class AdEvent {
    AdLoaded,
    AdLoadFailed,
    AdDisplayed,
    AdDisplayFailed,
    AdClick,
    AdHidden,
    AdRewarded,
    AdAmazonRequestCompleted
};

// An ad unit of one type, which is loaded and shown repeatedly while the program runs.
//
// Events from the ads SDK may arrive twice, late, out of order or not at all. Use the signals only for
// reports; for decisions use `state`, `Ended` and the reward callback of Show, which allow for that.
class Ads : public engine::Service, public std::enable_shared_from_this<Ads>
{
public:
    explicit Ads(AdType type) : Type(type) { _ended(AdCause::NotReady); }

    const AdType Type;

    // Last known state. Stays Loaded while the ad is on screen.
    engine::Value<AdState> state;
    bool IsLoaded() const { return state.Get() == AdState::Loaded; }

    // These never throw: errors are logged and returned as an AdCause.
    engine::Future<AdCause> Load();         // Success: loading has started
    engine::Future<bool> Hide();            // banners only
    engine::Future<AdState> RefreshState(); // queries the ads SDK, in case an event was lost

    // Releases the ad on the device once Ended has completed; a reward that comes later is lost. This object
    // is useless then: AdsManager::GetAds creates another one. A second call does nothing.
    engine::Future<bool> Dispose();
    engine::Signal<> disposed;

    // Success: the ad is on screen. `reward` runs once, when the player has earned the reward. Some networks
    // report it long after the ad has closed, or even while the next one is on screen.
    // Conflict: the ad is still on screen from the last Show.
    engine::Future<AdCause> Show(std::string scene, std::function<void()> reward = {});

    // Completes when the ad of the last Show has closed, or with the result of Show if that failed.
    // RewardedFailed: the reward wasn't earned within a second after the ad had closed.
    const engine::Future<AdCause>& Ended() const { return _ended; }

    // Ad events with the data from the ads SDK, and the results of Load and Show.
    engine::Signal<const KivoMap&> loaded, loadFailed, displayed, displayFailed, clicked, hidden, rewarded;
    engine::Signal<AdCause> loadRequested, showRequested;
    const std::string& Scene() const { return _scene; } // of the last show

    // Called by the ads SDK, on any thread. "ad_trace_id", a number that each loaded ad has for itself, tells to
    // which show a reward belongs. Without it, a reward is for the latest show.
    void DispatchEvent(AdEvent event, const KivoMap& arguments);

protected:
    virtual engine::Future<AdCause> RequestLoad() = 0;
    virtual engine::Future<AdCause> RequestShow(std::string scene) = 0;
    virtual engine::Future<bool> RequestHide() = 0;
    virtual engine::Future<AdState> GetState() = 0; // not called while a full-screen ad is on screen
    virtual engine::Future<bool> RequestDispose() { co_return true; }

private:
    engine::Future<AdCause> TryRequestShow(std::string scene);
    engine::Task EndIfEventsGetLost();
    engine::Task End(AdCause cause);
    void GrantReward(long long traceId);

    std::string _scene;
    engine::Future<AdCause> _ended;
    engine::Task _timeout;
    std::function<void()> _reward;                              // of the last show, until it is earned
    std::map<long long, std::function<void()>> _earlierRewards; // by "ad_trace_id"; empty: granted
    long long _traceId = 0;         // "ad_trace_id" of the last show; 0: not known
    std::shared_ptr<void> _showing; // exists from Show until the ad has closed or failed; never for banners
    bool _isDisplayed = false;
    bool _isRewarded = false;
    bool _isDisposed = false;
};

// The ads SDK, which loads and shows ads. The app supplies it through IAdsSpecDelegate. It has to report each
// paid impression to AdImpressionController::OnAdsImpression: otherwise no ad revenue is logged.
class KivoAdsSdk : public engine::Service
{
public:
    // Returns false or throws if it failed: retry later, except after AdsNotInstalledException. There are no
    // ads until it has completed.
    virtual engine::Future<bool> InitSdk(KivoUser user) = 0;

    // Returns the ad of this type, or the one of another ad unit if `unitId` isn't empty: always the same object
    // until that raises `disposed`, as the SDK reports and reloads only that one. nullptr: not available.
    virtual engine::Future<std::shared_ptr<Ads>> GetAds(AdType type, std::string unitId) = 0;
    virtual engine::Future<KivoValue> Invoke(std::string method, KivoValue arguments) = 0; // "openDebugger"
};

// Thrown when the platform has no ads SDK. Retrying is pointless.
struct AdsNotInstalledException : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

} // namespace sdk
