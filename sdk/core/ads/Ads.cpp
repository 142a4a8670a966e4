#include "sdk/core/ads/Ads.h"

#include "engine/tasks/Finally.h"
#include "engine/tasks/Threads.h"
#include "engine/values/Format.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/lifecycle/LifecycleManager.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/storage/KivoSettings.h"
#include <utility>

namespace sdk
{

using engine::Future;
using engine::Task;

static constexpr auto Tag = "Ads";

// Sets the state before the request, as the loaded event may arrive before the request returns.
Future<AdCause> Ads::Load()
{
    state.SetIfDifferent(AdState::Loading);
    AdCause cause = AdCause::InternalError;
    try
    {
        cause = co_await RequestLoad();
    }
    catch (const std::exception& error)
    {
        Log::W("load error!", Tag, &error);
        KivoAnalytics::Instance().LogException(error);
    }
    Log::I(engine::Format("[{0}]load complete!! {1}", Type, cause), Tag);
    if (!IsSuccess(cause) && state.Get() == AdState::Loading)
        state.SetIfDifferent(AdState::Failed);
    loadRequested(cause);
    co_return cause;
}

Future<AdCause> Ads::TryRequestShow(std::string scene)
{
    try
    {
        co_return co_await RequestShow(scene);
    }
    catch (const std::exception& error)
    {
        Log::W("Show Error!", Tag, &error);
        KivoAnalytics::Instance().LogException(error);
    }
    co_return AdCause::InternalError;
}

Future<AdCause> Ads::Show(std::string scene, std::function<void()> reward)
{
    if (_showing)
        co_return AdCause::Conflict;
    _scene = scene;
    if (_traceId != 0)
        _earlierRewards[_traceId] = std::move(_reward);
    _reward = std::move(reward);
    _traceId = 0;
    std::exchange(_ended, {})(AdCause::AdsIncomplete); // for tasks that still wait for the previous show
    _isRewarded = _isDisplayed = false;
    if (Type != AdType::Banner)
    {
        LifecycleManager::Instance().cover = _showing = std::make_shared<bool>();
        _timeout = EndIfEventsGetLost();
    }
    const Future<AdCause> response = TryRequestShow(scene), ended = _ended;
    co_await engine::Any(response.Over(), displayed, ended.Over()); // the response may never come
    const AdCause cause = response.Result().value_or(ended.Result().value_or(AdCause::Success));
    Log::I(engine::Format("[{0}]Show Ads {1}", Type, cause), Tag);
    if (!IsSuccess(cause))
    {
        _showing = nullptr;
        if (IsLoaded() && Type != AdType::Banner)   // the next page tries a banner again
            state.SetIfDifferent(AdState::Unknown); // apparently not loaded: AdsKeeper queries the state
    }
    showRequested(cause);
    if (!IsSuccess(cause))
        ended(cause);
    co_return cause;
}

// A full-screen ad pauses the game. So when game time has passed, the ad is no longer on screen or has never
// appeared, even if its events got lost and the ads SDK still reports it as showing.
Task Ads::EndIfEventsGetLost()
{
    co_await engine::Seconds(10);
    if (_showing)
        DispatchEvent(_isDisplayed || _isRewarded ? AdEvent::AdHidden : AdEvent::AdDisplayFailed, {});
}

Future<bool> Ads::Hide()
{
    try
    {
        co_return co_await RequestHide();
    }
    catch (const std::exception& error)
    {
        Log::W("hide error!", Tag, &error);
    }
    co_return false;
}

Future<bool> Ads::Dispose()
{
    if (std::exchange(_isDisposed, true))
        co_return false;
    const std::shared_ptr<Ads> self = weak_from_this().lock(); // AdsManager and the ads SDK release it below
    co_await engine::FrameEnd(); // GetAds may still be returning this new ad to other callers
    while (Type != AdType::Banner && _ended.Running()) // it may be shown again meanwhile
        co_await _ended.Over();
    disposed(); // before the request, so that no AdsKeeper loads it again
    try
    {
        co_return co_await RequestDispose();
    }
    catch (const std::exception& error)
    {
        Log::W("requestDispose error:", Tag, &error);
    }
    co_return false;
}

Future<AdState> Ads::RefreshState()
{
    const bool wasLoading = state.Get() == AdState::Loading;
    AdState now = AdState::Unknown;
    try
    {
        if (!_showing)
            now = co_await GetState();
    }
    catch (const std::exception& error)
    {
        Log::W("refreshState error:", Tag, &error);
        if (KivoSdk::Deployment().EnabledReportAdsException || KivoSettings::Instance().DebugMode.Get())
            KivoAnalytics::Instance().LogException(error);
    }
    if (_showing)
        co_return state.Get();
    if (now == AdState::Created && wasLoading)
        now = AdState::Failed;
    state.SetIfDifferent(now);
    co_return now;
}

// Runs once per show, even if several end events arrive. Some networks send the reward just after the end.
Task Ads::End(AdCause cause)
{
    if (!_showing && Type != AdType::Banner)
        co_return;
    _showing = nullptr;
    Future<AdCause> ended = _ended;
    state.SetIfDifferent(AdState::Created);
    if (Type == AdType::Rewarded && cause == AdCause::Success)
    {
        if (!_isRewarded)
            co_await engine::Any(rewarded, engine::RealSeconds(1));
        cause = AdCause::RewardedFailed;
    }
    ended(_isRewarded ? AdCause::Success : cause);
}

// Pays the show with this "ad_trace_id" once. Some networks use an ID again: one that was paid before counts
// for the last show, unless that is known to have another ID.
void Ads::GrantReward(long long traceId)
{
    const auto earlier = _earlierRewards.find(traceId);
    const bool isOfEarlierShow =
        traceId != _traceId && earlier != _earlierRewards.end() && (earlier->second || _traceId != 0);
    _isRewarded |= !isOfEarlierShow;
    if (auto reward = std::exchange(isOfEarlierShow ? earlier->second : _reward, {}))
        reward();
}

void Ads::DispatchEvent(AdEvent event, const KivoMap& arguments)
{
    if (!engine::IsOnMainThread())
        return engine::PostToMain([self = weak_from_this(), event, arguments] {
            if (auto ads = self.lock())
                ads->DispatchEvent(event, arguments);
        });
    const std::shared_ptr<Ads> self = weak_from_this().lock(); // a listener may release the last reference
    Log::D(engine::Format("dispatchEvent:{0} {1}", event, KivoValue(arguments)), Tag);
    if (_traceId == 0 && (event == AdEvent::AdDisplayed || event == AdEvent::AdHidden))
        _traceId = arguments["ad_trace_id"].ToInt();
    switch (event)
    {
    case AdEvent::AdLoaded:
        state.SetIfDifferent(AdState::Loaded);
        return loaded(arguments);
    case AdEvent::AdLoadFailed:
        state.SetIfDifferent(AdState::Failed);
        return loadFailed(arguments);
    case AdEvent::AdDisplayed:
        _isDisplayed = true;
        return displayed(arguments);
    case AdEvent::AdDisplayFailed:
        End(AdCause::DisplayFailed);
        return displayFailed(arguments);
    case AdEvent::AdClick:
        return clicked(arguments);
    case AdEvent::AdHidden:
        End(AdCause::Success);
        return hidden(arguments);
    case AdEvent::AdRewarded: {
        engine::Finally report([&] { rewarded(arguments); }); // even if the callback throws
        return GrantReward(arguments["ad_trace_id"].ToInt());
    }
    case AdEvent::AdAmazonRequestCompleted:
        return;
    }
}

} // namespace sdk
