#pragma once

#include "engine/tasks/Future.h"
#include "engine/tasks/Signal.h"
#include "engine/tree/Service.h"
#include "sdk/ads/bridge/StrataAdsProfile.h"
#include <deque>
#include <map>

namespace sdk::StrataAds
{

// Handle of an ad on the native side, which can be loaded and shown repeatedly. All formats send the same
// requests, with the format in the name ("loadBannerAd", "loadRewardedAd"). Only a banner can be hidden.
class StrataAdsEngine : public engine::Service
{
public:
    StrataAdsEngine(AdType type, long long id) : Type(type), EngineId(id) {}

    const AdType Type;
    const long long EngineId;
    engine::Signal<const RelayEvent&> eventReceived; // without duplicates

    engine::Future<bool> LoadAd();
    engine::Future<bool> ShowAd(std::string placement);
    engine::Future<bool> HideAd();
    engine::Future<bool> DestroyAd();
    engine::Future<std::string> GetStatus(); // "idle", "loading", "loaded", "showing"

    // Whether this ad was loaded before that of the latest ShowAd. Ad networks needn't number their ads: then
    // false.
    bool IsOfEarlierLoad(const StrataAd& ad) const;

private:
    friend class StrataAdsService;
    bool Accept(const RelayEvent& event); // false for a duplicate
    bool IsDuplicate(const RelayEvent& event);
    void Remember(const RelayEvent& event);

    struct SeenEvent
    {
        long long traceId;
        RelayEvent::Kind type;
        int showCount;
    };

    std::map<long long, int> _loads; // the number of each load, 1, 2, .., by trace ID
    int _lastLoad = 0;               // number of the latest load
    int _displayedLoad = 0;          // that of the ad that was displayed last
    int _firstLoad = 0;              // the lowest one that the ad of the latest ShowAd can have
    std::deque<SeenEvent> _recentEvents;
    bool _idsRecur = false; // the ad network uses a few trace IDs in turn
    int _showCount = 0;     // so far
};

// Client of the native ads SDK. Each call is a request "ads.invoke" over the KivoChannel; events arrive as
// notifications. Calls throw StrataAdsException, which is logged already, or AdsNotInstalledException if the
// device has no ads SDK: no native bridge, or one that answers with the error "not_implemented".
class StrataAdsService : public engine::Service
{
public:
    static StrataAdsService& Instance() { return engine::The<StrataAdsService>(); }

    engine::Future<bool> Initialize(StrataAdsProfile profile); // required before CreateAd
    engine::Future<std::shared_ptr<StrataAdsEngine>> CreateAd(AdType type, std::string configJson);

    // Sends any other request: "openDebugger", "afterAcceptPrivacy", "setMockAdsConfig", "axonTrackEvent".
    // Unknown ones do nothing.
    engine::Future<KivoValue> Invoke(std::string method, KivoMap arguments = {});

    engine::Signal<const RelayEvent&> adEventReceived; // for all ads, even unknown ones
    engine::Signal<const std::string&, const KivoMap&> analyticsEventReceived; // name and parameters

private:
    void OnRelayNotify(const KivoValue& payload);
    std::shared_ptr<StrataAdsEngine> EngineOf(const StrataAd& ad) const; // nullptr if it is unknown

    std::map<std::pair<AdType, long long>, std::shared_ptr<StrataAdsEngine>> _engines;
    std::vector<std::shared_ptr<void>> _handlers;
    bool _isInitialized = false;
};

} // namespace sdk::StrataAds
