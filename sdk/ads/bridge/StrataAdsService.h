#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "engine/core/Signal.h"
#include "sdk/ads/bridge/StrataAdsProfile.h"
#include <deque>
#include <map>

namespace sdk::StrataAds
{

// The handle of one advertisement on the phone. The four formats send the same requests under other names
// ("loadBannerAd", "loadRewardedAd"); only a banner can be hidden.
class StrataAdsEngine : public engine::Service
{
public:
    StrataAdsEngine(AdType type, long long id) : Type(type), EngineId(id) {}

    const AdType Type;
    const long long EngineId;
    engine::Signal<const RelayEvent&> happened;

    engine::Later<bool> LoadAd();
    engine::Later<bool> ShowAd(std::string placement);
    engine::Later<bool> HideAd();
    engine::Later<bool> DestroyAd();
    engine::Later<std::string> GetStatus(); // "idle", "loading", "loaded", "showing"
};

// The way to the phone's advertisements: one request "ads.invoke" for each call, and two notifications back.
// All of them throw StrataAdsException, which is in the log by then, or AdsNotInstalledException where the
// phone has none. `StrataAdsSdk` and its platform api are this, too.
class StrataAdsService : public engine::Service
{
public:
    static StrataAdsService& Instance() { return engine::The<StrataAdsService>(); }

    engine::Later<bool> Initialize(StrataAdsProfile profile); // before any of them
    engine::Later<std::shared_ptr<StrataAdsEngine>> CreateAd(AdType type, std::string configJson);

    // A request by its own name: "openDebugger", "afterAcceptPrivacy", "setMockAdsConfig", "axonTrackEvent".
    engine::Later<KivoValue> Invoke(std::string method, KivoMap arguments = {});

    engine::Signal<const RelayEvent&> relayed; // of every engine, also of one that nobody has
    engine::Signal<const std::string&, const KivoMap&> reported; // events for the maker's own analytics

private:
    void OnRelayNotify(const KivoValue& payload);
    bool IsDouble(const RelayEvent& event);

    std::map<std::pair<AdType, long long>, std::shared_ptr<StrataAdsEngine>> _engines;
    std::vector<std::shared_ptr<void>> _handlers;
    std::deque<std::tuple<long long, long long, RelayEvent::Kind>> _heard; // lately, by engine and trace id
    bool _isInitialized = false;
};

} // namespace sdk::StrataAds
