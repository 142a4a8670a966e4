#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "sdk/core/values/KivoValue.h"
#include <map>

namespace phone
{

// Advertisements that sell nothing: they load, are shown and end as real ones do, in real time. This is the
// phone's side of "ads.invoke". It shows some only when the app has asked for test advertisements; otherwise
// it says that there are none.
class TestAds : public engine::Service
{
public:
    struct Ad
    {
        std::string format; // "Rewarded"
        std::string unit;
        std::string placement;      // of the last show
        std::string state = "idle"; // "loading", "loaded", "showing"
        long long traceId = 0;      // of the last load
        bool isBannerShown = false;
    };

    // What the player sees, and does about it. Tests have eyes and hands of their own.
    class Screen
    {
    public:
        virtual ~Screen() = default;

        // Ends when the player closes it. A film calls `reward` when it was watched for long enough.
        virtual engine::Task Play(Ad film, std::function<void()> reward, std::function<void()> click) = 0;
        virtual void ShowBanner(bool isShown, std::function<void()> click) = 0;
    };

    // `notify` gets what happens to them, for "ads.event.relay".
    TestAds(std::function<void(sdk::KivoValue event)> notify, std::shared_ptr<Screen> screen)
        : _notify(std::move(notify)), _screen(std::move(screen))
    {
    }

    sdk::KivoValue Answer(const sdk::KivoValue& payload);
    const std::map<long long, Ad>& All() const { return _ads; } // by engine id

    // What becomes of the next one. Tests let it fail.
    struct Course
    {
        float secondsToLoad = 1;
        bool isFilled = true;    // false: there is none to be had
        bool isDisplayed = true; // false: it is loaded, but can't be shown
    };
    std::function<Course(const Ad&)> course = [](const Ad&) { return Course(); };

private:
    sdk::KivoValue Create(const std::string& format, const std::string& configJson);
    sdk::KivoValue Do(const std::string& verb, long long id, const std::string& placement);
    bool Present(long long id, const std::string& placement);
    engine::Task Load(long long id);
    engine::Task Play(long long id);
    void ShowBanner(long long id, bool isShown);
    double RevenueOf(const Ad& ad) const;
    void Tell(const char* type, long long id, sdk::KivoMap more = {});

    std::function<void(sdk::KivoValue)> _notify;
    std::shared_ptr<Screen> _screen;
    std::map<long long, Ad> _ads;
    sdk::KivoValue _mock; // how the app wants them: sdk::MockAdsConfig
    long long _lastId = 0, _lastTraceId = 0;
};

} // namespace phone
