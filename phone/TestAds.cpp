/*
 * Answers ad requests with a simulated network that keeps its ads in `_ads`. A request passes from
 * HandleRequest to Create or Execute, which reply directly; Load and Play go on as coroutines and
 * report their outcome through SendEvent and `_notify`. A full-screen ad moves from idle to
 * loading, loaded, showing and back to idle, while a banner stays loaded and flips
 * `isBannerShown`. An ad can be destroyed during a wait, so the coroutines hold its id, not a
 * reference, and look it up again.
 */
#include "phone/TestAds.h"

#include "sdk/core/channel/KivoChannel.h"
#include <algorithm>
#include <regex>
#include <utility>

namespace phone
{

using engine::Task;
using sdk::KivoMap;
using sdk::KivoValue;

[[noreturn]] static void Fail(const char* code, const std::string& why)
{
    throw sdk::RemoteCallException({code, why, {}});
}

// ---------------------------------------------------------------- requests

KivoValue TestAds::HandleRequest(const KivoValue& payload)
{
    // regex_match needs the whole name to fit: "getRewardedAdState" gives the verb "get", the
    // format "Rewarded" and a matched "State".
    static const std::regex adMethod("(create|initialize|load|show|hide|get|destroy)"
                                     "(Banner|Interstitial|NativeInterstitial|Rewarded)Ad(State)?");
    const std::string method = payload["method"].ToText();
    const KivoValue& arguments = payload["args"];
    if (method.empty())
        Fail("bad_envelope", "there is no method");
    if (std::smatch parts; std::regex_match(method, parts, adMethod))
    {
        const std::string verb = parts[1], format = parts[2];
        // "State" must come with "get" and with no other verb, so "getBannerAd" and
        // "loadBannerAdState" both fail here, as does "hideRewardedAd".
        if ((verb == "get") != parts[3].matched || (verb == "hide" && format != "Banner"))
            Fail("unknown_method", method);
        return verb == "create"
                   ? Create(format, arguments["configJson"].ToText())
                   : Execute(verb, arguments["engineId"].ToInt(-1), arguments["placement"].ToText());
    }
    if (method == "setMockAdsConfig")
        engine::FromJson(arguments["configJson"].ToText(), _mockConfig);
    else if (method == "initialize")
    {
        // The app must have enabled the mock before this request; SendRequest turns this code into
        // an AdsNotInstalledException.
        if (!_mockConfig["enable_mock"].ToBool())
            Fail("not_implemented", "this phone has test advertisements only");
        return true;
    }
    else if (method == "isTablet")
        return false;
    else if (!std::ranges::count(std::initializer_list{"openDebugger", "afterAcceptPrivacy",
                                                       "updateUid2Token", "updateOrientation",
                                                       "clearEngineCaches", "axonTrackEvent"},
                                 method))
        Fail("unknown_method", method);
    return {};
}

KivoValue TestAds::Create(const std::string& format, const std::string& configJson)
{
    KivoValue config;
    if (!engine::FromJson(configJson, config) || config.IsNull())
        Fail("bad_argument", "no configuration");
    // Ids count up from 1 and aren't reused after "destroy", so a late callback can't reach a
    // different ad.
    _ads[++_lastId] = {.format = format, .unit = config["config"]["ad_unit_id"].ToText()};
    return _lastId;
}

KivoValue TestAds::Execute(const std::string& verb, long long id, const std::string& placement)
{
    auto found = _ads.find(id);
    if (found == _ads.end())
        Fail("bad_argument", "no such advertisement");
    const Ad& ad = found->second;
    if (verb == "get")
        return ad.state;
    if (verb == "show")
        return Show(id, placement);
    // In any other state, "load" still returns true but starts nothing and raises no event.
    if (verb == "load" && ad.state == "idle")
        Load(id);
    // A shown banner has to leave the screen while its entry still exists, since ShowBanner looks
    // it up by id.
    if ((verb == "hide" || verb == "destroy") && ad.isBannerShown)
        ShowBanner(id, false);
    if (verb == "destroy")
        _ads.erase(id);
    return true;
}

bool TestAds::Show(long long id, const std::string& placement)
{
    Ad& ad = _ads[id];
    // One full-screen ad at a time. A shown banner keeps the state "loaded", so it neither counts
    // as busy nor is refused because of another ad.
    const bool isBusy =
        std::ranges::any_of(_ads, [](const auto& other) { return other.second.state == "showing"; });
    if (ad.state != "loaded" || (isBusy && ad.format != "Banner"))
        return false;
    ad.placement = placement;
    if (ad.format == "Banner")
        ShowBanner(id, true);
    else
        Play(id);
    return true;
}

// ---------------------------------------------------------------- loading, showing and events

Task TestAds::Load(long long id)
{
    _ads[id].state = "loading";
    // Each load gets a fresh number, even one that fails, so that the receiver can tell a repeated
    // event from one of a new load.
    _ads[id].traceId = ++_lastTraceId;
    const SimulatedOutcome outcome = simulateOutcome(_ads[id]);
    co_await engine::RealSeconds(outcome.secondsToLoad);
    // If the ad was destroyed during the wait, `_ads[id]` would create an empty one.
    if (!_ads.contains(id))
        co_return;
    const bool isFilled = outcome.isFilled && !_mockConfig["force_load_failed"].ToBool();
    _ads[id].state = isFilled ? "loaded" : "idle";
    SendEvent(isFilled ? "onAdLoaded" : "onAdLoadFailed", id);
}

Task TestAds::Play(long long id)
{
    _ads[id].state = "showing";
    const bool isDisplayed = simulateOutcome(_ads[id]).isDisplayed;
    co_await engine::NextFrame(); // the response to "show" precedes the events
    if (!_ads.contains(id))
        co_return;
    if (isDisplayed)
    {
        SendEvent("onAdDisplayed", id);
        SendEvent("onAdRevenuePaid", id);
        auto reward = [this, id] {
            SendEvent("onUserRewarded", id, {{"reward", KivoMap{{"reward_amount", 1}}}});
        };
        co_await _screen->Play(_ads[id], reward, [this, id] { SendEvent("onAdClicked", id); });
    }
    if (!_ads.contains(id))
        co_return;
    // Displayed or not, the ad is used up: Show refuses it until another "load" succeeds.
    _ads[id].state = "idle";
    SendEvent(isDisplayed ? "onAdHidden" : "onAdDisplayFailed", id);
}

// A click also raises the events of an expandable banner, though the test banner never expands.
void TestAds::ShowBanner(long long id, bool isShown)
{
    // exchange stores the new flag and returns the old one, so showing a visible banner again
    // doesn't pay its revenue twice.
    if (std::exchange(_ads[id].isBannerShown, isShown) == isShown)
        return;
    _screen->ShowBanner(isShown, [this, id] {
        for (const char* event : {"onAdClicked", "onBannerAdExpanded", "onBannerAdCollapsed"})
            SendEvent(event, id);
    });
    if (isShown)
        SendEvent("onAdRevenuePaid", id);
}

// Revenue of one impression in USD: as set by the app, or a typical value.
double TestAds::RevenueOf(const Ad& ad) const
{
    const bool isBanner = ad.format == "Banner", isRewarded = ad.format == "Rewarded";
    const double set = _mockConfig[isBanner     ? "banner_revenue"
                                   : isRewarded ? "reward_revenue"
                                                : "interstitial_revenue"]
                           .ToDouble();
    // A setting of 0 or less selects the typical value: with `reward_revenue` at 0, a rewarded ad
    // pays 0.015.
    return set > 0 ? set : isBanner ? 0.0004 : isRewarded ? 0.015 : 0.006;
}

void TestAds::SendEvent(const std::string& type, long long id, KivoMap event)
{
    auto found = _ads.find(id);
    // The screen's callbacks can come after "destroy"; their events are dropped here.
    if (found == _ads.end())
        return;
    const Ad& ad = found->second;
    KivoMap adInfo{{"engine_id", id},
                   {"ad_type", ad.format == "NativeInterstitial" ? "Native" : ad.format},
                   {"ad_platform", "MOCK"},
                   {"ad_unit_id", ad.unit},
                   {"revenue", RevenueOf(ad)},
                   {"format", ad.format},
                   {"placement", ad.placement},
                   {"network_name", "Test"},
                   {"context", KivoMap{{"ad_trace_id", ad.traceId}}}};
    const KivoMap error{{"error_code", 204}, {"message", "a test"}};
    event.Set("type", type);
    // RelayEvent::FromPayload reads a failed load from `loadFailedInfo`, error included. For a
    // failed display, the error stands beside `ad` instead.
    if (type == "onAdLoadFailed")
    {
        adInfo.Set("engineId", id); // this payload has its own key for it
        adInfo.Set("error", error);
        event.Set("loadFailedInfo", adInfo);
    }
    else
        event.Set("ad", adInfo);
    if (type == "onAdDisplayFailed")
        event.Set("error", error);
    _notify(event);
}

} // namespace phone
