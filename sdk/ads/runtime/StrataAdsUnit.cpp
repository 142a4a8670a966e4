#include "sdk/ads/runtime/StrataAdsUnit.h"

#include "engine/core/Format.h"
#include "sdk/core/log/Log.h"
#include <algorithm>

namespace sdk
{

using engine::Future;
using StrataAds::RelayEvent;

StrataAdsUnit::StrataAdsUnit(AdType type, std::shared_ptr<StrataAds::StrataAdsEngine> engine,
                             std::string profileId)
    : Ads(type), _engine(std::move(engine)), _profileId(std::move(profileId))
{
    _engine->happened.Connect(this, &StrataAdsUnit::OnEvent);
}

// Whether this is a late event of a previous load. GetState may have noticed the end of that ad before its
// event arrived, so the event must not end the ad that was loaded since.
bool StrataAdsUnit::IsOfEarlierLoad(const StrataAds::StrataAd& ad)
{
    if (!ad.AdTraceId)
        return false;
    if (!std::ranges::count(_loads, *ad.AdTraceId))
        _loads.push_back(*ad.AdTraceId);
    return _loads.back() != *ad.AdTraceId;
}

void StrataAdsUnit::OnEvent(const RelayEvent& event)
{
    static const std::map<RelayEvent::Kind, AdEvent> EventsMapping{
        {RelayEvent::Kind::AdLoaded, AdEvent::AdLoaded},
        {RelayEvent::Kind::AdLoadFailed, AdEvent::AdLoadFailed},
        {RelayEvent::Kind::AdDisplayed, AdEvent::AdDisplayed},
        {RelayEvent::Kind::AdDisplayFailed, AdEvent::AdDisplayFailed},
        {RelayEvent::Kind::AdHidden, AdEvent::AdHidden},
        {RelayEvent::Kind::AdClicked, AdEvent::AdClick},
        {RelayEvent::Kind::UserRewarded, AdEvent::AdRewarded}};
    Log::D(engine::Format("{0} Engine {1}", _engine->Type, event.What), "StrataAds");
    if (IsOfEarlierLoad(event.Ad) && event.What != RelayEvent::Kind::UserRewarded)
        return;
    if (auto mapped = EventsMapping.find(event.What); mapped != EventsMapping.end())
        DispatchEvent(mapped->second, StrataAdsRelayEventBundleFactory::Build(event, Scene(), _profileId));
}

Future<AdCause> StrataAdsUnit::RequestLoad()
{
    co_return co_await _engine->LoadAd() ? AdCause::Success : AdCause::LoadFailed;
}
Future<AdCause> StrataAdsUnit::RequestShow(std::string scene)
{
    co_return co_await _engine->ShowAd(scene) ? AdCause::Success : AdCause::RequestFailed;
}
Future<bool> StrataAdsUnit::RequestHide()
{
    const bool isHidden = Type == AdType::Banner && co_await _engine->HideAd();
    co_return isHidden;
}

Future<AdState> StrataAdsUnit::GetState()
{
    static const std::map<std::string, AdState> states{{"idle", AdState::Created},
                                                       {"loading", AdState::Loading},
                                                       {"loaded", AdState::Loaded},
                                                       {"showing", AdState::Loaded}};
    if (Type == AdType::Banner)
        co_return state.Get();
    const bool wasShowing = IsShowing();
    const std::string status = co_await _engine->GetStatus();
    if (wasShowing && status != "showing")
        co_return AdState::Created; // the ad was closed, whatever its engine does now
    auto known = states.find(status);
    co_return known == states.end() ? AdState::Unknown : known->second;
}

} // namespace sdk
