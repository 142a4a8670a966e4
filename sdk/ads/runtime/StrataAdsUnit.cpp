/*
 * Passes the requests to load, show, hide and dispose of an ad on to its engine, and turns the yes
 * or no that comes back into the SDK's own results. What happens to the ad afterwards arrives
 * separately, as events of the engine, which OnEvent translates and dispatches. GetState takes a
 * banner's state from those events, but asks the engine about the other formats. RequestLoad and
 * GetState share the time of the last load request, by which a stuck banner is noticed.
 */
#include "sdk/ads/runtime/StrataAdsUnit.h"

#include "engine/tasks/Clock.h"
#include "engine/values/Format.h"
#include "sdk/ads/runtime/StrataAdsRelayEventBundleFactory.h"
#include "sdk/core/log/Log.h"

namespace sdk
{

using engine::Future;
using StrataAds::RelayEvent;

StrataAdsUnit::StrataAdsUnit(AdType type, std::shared_ptr<StrataAds::StrataAdsEngine> engine,
                             std::shared_ptr<const StrataAdsConfigStore> configs)
    : Ads(type), _engine(std::move(engine)), _configs(std::move(configs))
{
    _engine->eventReceived.Connect(this, &StrataAdsUnit::OnEvent);
}

void StrataAdsUnit::OnEvent(const RelayEvent& event)
{
    struct EventMapping
    {
        const char* text;
        // Empty for an event that is only logged here, as Revenue Paid is.
        std::optional<AdEvent> event;
    };
    static const std::map<RelayEvent::Kind, EventMapping> mappings{
        {RelayEvent::Kind::AdLoaded, {"Loaded", AdEvent::AdLoaded}},
        {RelayEvent::Kind::AdLoadFailed, {"Load Failed", AdEvent::AdLoadFailed}},
        {RelayEvent::Kind::AdDisplayed, {"Displayed", AdEvent::AdDisplayed}},
        {RelayEvent::Kind::AdDisplayFailed, {"Display Failed", AdEvent::AdDisplayFailed}},
        {RelayEvent::Kind::AdHidden, {"Hidden", AdEvent::AdHidden}},
        {RelayEvent::Kind::AdClicked, {"Clicked", AdEvent::AdClick}},
        {RelayEvent::Kind::AdRevenuePaid, {"Revenue Paid", std::nullopt}},
        {RelayEvent::Kind::UserRewarded, {"Rewarded", AdEvent::AdRewarded}}};
    // A new Kind needs a row in the table, since at throws for a key that it doesn't find.
    const EventMapping& mapping = mappings.at(event.Type);
    Log::D(engine::Format("{0} Engine {1}", _engine->Type, mapping.text), "StrataAds");

    // A late end of the previous ad must not end the one that is on screen now. A late reward still counts.
    const bool isOutdated =
        _engine->IsOfEarlierLoad(event.Ad) && event.Type != RelayEvent::Kind::UserRewarded;
    if (mapping.event && !isOutdated)
        DispatchEvent(*mapping.event,
                      StrataAdsRelayEventBundleFactory::Build(event, Scene(), _configs->ProfileId()));
}

Future<AdCause> StrataAdsUnit::RequestLoad()
{
    // Taken before the await, so that the minute in GetState runs from the request and not from
    // the engine's answer.
    _loadStartedAt = engine::Clock::Real();
    co_return co_await _engine->LoadAd() ? AdCause::Success : AdCause::LoadFailed;
}
Future<AdCause> StrataAdsUnit::RequestShow(std::string scene)
{
    co_return co_await _engine->ShowAd(scene) ? AdCause::Success : AdCause::RequestFailed;
}
Future<bool> StrataAdsUnit::RequestHide()
{
    // For other formats the && stops before HideAd, so the engine isn't asked and the answer is
    // false.
    const bool isHidden = Type == AdType::Banner && co_await _engine->HideAd();
    co_return isHidden;
}
Future<bool> StrataAdsUnit::RequestDispose()
{
    co_return co_await _engine->DestroyAd();
}

// The state of a banner is that after its last event. Events may get lost, so a banner that has been loading
// for a minute counts as failed, unless the phone says that it is loaded.
Future<AdState> StrataAdsUnit::GetState()
{
    static const std::map<std::string, AdState> states{{"idle", AdState::Created},
                                                       {"loading", AdState::Loading},
                                                       {"loaded", AdState::Loaded},
                                                       {"showing", AdState::Created}}; // it has closed
    // With a load requested at 100, a banner still loading at 160 is in time, and one at 160.5 is
    // late.
    const bool isLate = state.Get() == AdState::Loading && engine::Clock::Real() > _loadStartedAt + 60;
    if (Type == AdType::Banner && !isLate)
        co_return state.Get();
    const std::string status = co_await _engine->GetStatus();
    if (Type == AdType::Banner)
        co_return status == "loaded" ? AdState::Loaded : AdState::Failed;
    // Only the other formats get here; a status that isn't in the table gives Unknown.
    auto known = states.find(status);
    co_return known == states.end() ? AdState::Unknown : known->second;
}

} // namespace sdk
