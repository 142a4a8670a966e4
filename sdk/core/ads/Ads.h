#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "engine/core/Value.h"
#include "sdk/core/account/AccountDataStore.h"
#include "sdk/core/ads/AdTypes.h"
#include "sdk/core/values/KivoValue.h"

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

// One advertisement that can be loaded and shown again and again, as long as the program runs. It is
// `AdsDelegate`, `SingleAds` and the four formats; its signals are what observers are called with.
//
// Events can come twice, late, in the wrong order or not at all. So the signals are for reports, which tell
// what was heard; whoever has to decide something goes by `state` and `Ended`.
class Ads : public engine::Service
{
public:
    explicit Ads(AdType type) : Type(type) {}

    const AdType Type;

    // As far as is known. It stays Loaded while it is on the screen.
    engine::Value<AdState> state;
    bool IsLoaded() const { return state.Get() == AdState::Loaded; }

    // These never throw: what goes wrong is logged and is a cause.
    engine::Later<AdCause> Load();                  // Success: it has begun
    engine::Later<AdCause> Show(std::string scene); // Success: it is on the screen
    engine::Later<bool> Hide();                     // only a banner can
    engine::Later<AdState> RefreshState();          // asks, and so finds what nobody has told

    // How the last show went, once it is gone from the screen: Success, DisplayFailed, or RewardedFailed when
    // it was closed before the reward.
    const engine::Later<AdCause>& Ended() const { return _ended; }

    // What happens, with what is known of it, and how requests went.
    engine::Signal<const KivoMap&> loaded, loadFailed, displayed, displayFailed, clicked, hidden, rewarded;
    engine::Signal<AdCause> loadRequested, showRequested;
    const std::string& Scene() const { return _scene; } // of the last show

    void DispatchEvent(AdEvent event, const KivoMap& arguments); // by whoever shows it

protected:
    bool IsShowing() const { return _isShowing; }
    virtual engine::Later<AdCause> RequestLoad() = 0;
    virtual engine::Later<AdCause> RequestShow(std::string scene) = 0;
    virtual engine::Later<bool> RequestHide() = 0;
    virtual engine::Later<AdState> GetState() = 0;

private:
    engine::Later<AdCause> AskToShow(std::string scene);
    engine::Task End(AdCause cause);

    std::string _scene;
    engine::Later<AdCause> _ended;
    bool _isShowing = false; // and nobody has told of its end
    bool _isDisplayed = false;
    double _shownAt = 0; // real time
    bool _isRewarded = false;
};

// What can show advertisements, when the app has brought it.
class KivoAdsSdk : public engine::Service
{
public:
    // False, or an exception: try again later. AdsNotInstalledException: don't.
    virtual engine::Later<bool> InitSdk(KivoUser user) = 0;

    virtual engine::Later<std::shared_ptr<Ads>> GetAds(AdType type) = 0; // null, which was `FakeAds`: none
    virtual engine::Later<KivoValue> Invoke(std::string method, KivoValue arguments) = 0; // "openDebugger"
};

// This phone has nothing that could show any.
struct AdsNotInstalledException : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

} // namespace sdk
