#pragma once

#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
#include "sdk/core/values/KivoValue.h"
#include <map>

namespace phone
{

// A mock ad network: the native side of "ads.invoke". Ads load, show and close in real time and raise the
// same events as real ones. Unless the app has enabled them with "setMockAdsConfig", "initialize" fails with
// "not_implemented".
class TestAds : public engine::Service
{
public:
    struct Ad
    {
        std::string format; // "Rewarded"
        std::string unit;
        std::string placement;      // of the latest "show"
        std::string state = "idle"; // "loading", "loaded", "showing"
        long long traceId = 0;      // of the latest "load"
        bool isBannerShown = false;
    };

    // Displays the ads and reports the player's clicks. Tests replace it.
    class Screen
    {
    public:
        virtual ~Screen() = default;

        // Shows a full-screen ad. The task ends when the player closes it. Calls `reward` if a rewarded ad
        // was watched for long enough, and `click` whenever it is tapped.
        virtual engine::Task Play(Ad ad, std::function<void()> reward, std::function<void()> click) = 0;
        virtual void ShowBanner(bool isShown, std::function<void()> click) = 0;
    };

    // `notify` sends an ad event to the SDK, as "ads.event.relay".
    TestAds(std::function<void(sdk::KivoValue event)> notify, std::shared_ptr<Screen> screen)
        : _notify(std::move(notify)), _screen(std::move(screen))
    {
    }

    sdk::KivoValue HandleRequest(const sdk::KivoValue& payload);
    const std::map<long long, Ad>& All() const { return _ads; } // by engine id

    // How the next load and show of an ad go. Tests replace `simulateOutcome` to let them fail.
    struct SimulatedOutcome
    {
        float secondsToLoad = 1;
        bool isFilled = true;    // false: loading fails, no ad available
        bool isDisplayed = true; // false: showing fails
    };
    std::function<SimulatedOutcome(const Ad&)> simulateOutcome = [](const Ad&) { return SimulatedOutcome(); };

private:
    sdk::KivoValue Create(const std::string& format, const std::string& configJson);
    sdk::KivoValue Execute(const std::string& verb, long long id, const std::string& placement);
    bool Show(long long id, const std::string& placement);
    engine::Task Load(long long id);
    engine::Task Play(long long id);
    void ShowBanner(long long id, bool isShown);
    double RevenueOf(const Ad& ad) const;
    void SendEvent(const std::string& type, long long id, sdk::KivoMap event = {});

    std::function<void(sdk::KivoValue)> _notify;
    std::shared_ptr<Screen> _screen;
    std::map<long long, Ad> _ads;
    sdk::KivoValue _mockConfig; // an sdk::MockAdsConfig, set by the app
    long long _lastId = 0, _lastTraceId = 0;
};

} // namespace phone
